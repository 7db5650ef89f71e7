/**
 * A network's definitions as the codec wants them.
 */
import { LoggerService } from '#/base/logger';
import {
  checkCommonCodes,
  DEFAULT_DEFINITIONS,
  type DefinitionsDocument,
  XrplDefinitions,
  type XrplDefinitionsBase,
} from '#/ledger/codec';

const logger = LoggerService.createLogger('Definitions');

/** They are asked for with every row of a list, and take long to build. */
let built: { text: string; definitions: XrplDefinitionsBase } | undefined;

/** Of what is stored. The codec's own stand in where that is missing or can't be used. */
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

/** Fails when they make no sense, or can't be trusted with money. */
export function buildDefinitions(document: unknown): XrplDefinitionsBase {
  // The codec itself finds out whether the document is one.
  checkCommonCodes(document as DefinitionsDocument);
  return new XrplDefinitions(document as DefinitionsDocument);
}
