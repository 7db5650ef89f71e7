/**
 * Builds the codec's definitions of a network.
 */
import { LoggerService } from '#/base/logger';
import { DEFAULT_DEFINITIONS, type DefinitionsDocument, type XrplDefinitionsBase } from '#/ledger/codec/definitions';
import { withKnownCodes } from '#/ledger/codec/definitions/common-codes';
import { XrplDefinitions } from '#/ledger/codec/types';

const logger = LoggerService.createLogger('Definitions');

/** Caches the last result. Each row of a list needs the definitions, and building them takes long. */
let built: { text: string; definitions: XrplDefinitionsBase } | undefined;

/** Builds them from the stored text. Returns the codec's own definitions if the text is missing or damaged. */
export function definitionsOf(text: string | undefined): XrplDefinitionsBase {
  if (!text) return DEFAULT_DEFINITIONS;
  if (built?.text === text) return built.definitions;
  let definitions = DEFAULT_DEFINITIONS;
  try {
    definitions = buildDefinitions(JSON.parse(text));
  } catch (failure) {
    logger.error('The stored definitions are of no use', failure);
  }
  built = { text, definitions };
  return definitions;
}

/** Throws if the document is invalid, or if payments can't be written with it. */
export function buildDefinitions(document: unknown): XrplDefinitionsBase {
  // This is only assumed here. Whatever is missing throws an error.
  return new XrplDefinitions(withKnownCodes(document as DefinitionsDocument));
}
