/**
 * Sends a signed transaction to a node, and interprets the answers.
 */
import { describeFailure } from '#/base/failure';
import { quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { textOf } from '#/base/unknown';
import { binaryToJSON } from '#/ledger/codec/binary';
import type { Json } from '#/ledger/model/fields';
import { growingPause } from '#/platform/growing-pause';
import type { Message } from '#/platform/ledger-client';
import { isInLedger, lastLedger, verifyRefusal, withEachLedger } from './ledger-result';
import { NetworkService } from './network-service';
import { codeOf, errorOf, type Reply } from './reply';
import { isBusy, type Verdict, verdictOn } from './submit-verdict';

/** For callers that keep the signature secret until another party has the transaction. */
export interface Departure {
  /** Called right before the transaction is sent for the first time. Without a connection, it is never sent. */
  onLeave?: () => void;
  /** Called when somebody may have received the transaction. */
  onDoubt?: () => void;
}

interface Answer {
  outcome: Verdict;
  engineResult: string;
  message: string;
}

/** Signatures of the app expire after about this time. */
const PATIENCE_MS = 80_000;
const LONGEST_PAUSE_SECONDS = 4;
/** Less than the time between two ledgers. */
const LONGEST_SILENCE_MS = 2000;

/**
 * Rejects if there is no node. If the node is busy or its answer is lost, the same blob is sent again. That is safe,
 * because the ledger accepts it only once.
 */
export async function submitBlob(blob: string, hash: string, failHard: boolean, departure: Departure): Promise<Answer> {
  const network = NetworkService.getNetwork();
  const request = { command: 'submit', tx_blob: blob, fail_hard: failHard };
  const end = Date.now() + PATIENCE_MS;
  if (!NetworkService.isConnected()) await reachNode();
  departure.onLeave?.();
  const transaction = membersOf(blob);
  let mayBeTaken = false;
  for (let attempts = 1; ; attempts += 1) {
    const answer = await attempt(request, hash, mayBeTaken, departure);
    mayBeTaken = answer.outcome !== 'refused';
    const isOver = Date.now() >= end || lastLedger() >= Number(transaction.LastLedgerSequence);
    if (!isBusy(answer.engineResult) || isOver) return certain(answer, transaction, hash);
    await new Promise((resolve) => setTimeout(resolve, growingPause(attempts, LONGEST_PAUSE_SECONDS)));
    // The transaction was signed for the former network.
    if (NetworkService.getNetwork() !== network) return answer;
  }
}

async function reachNode(): Promise<void> {
  await NetworkService.send({ command: 'ping' }).catch((cause) => {
    throw new Error(Localize.t('global.unableToConnectToXRPLNodePleaseCheckYourConnection'), { cause });
  });
}

/** Returns no members if the type of the transaction is unknown. */
function membersOf(blob: string): Json {
  try {
    return binaryToJSON(blob, NetworkService.getNetworkDefinitions());
  } catch {
    return {};
  }
}

async function certain(answer: Answer, transaction: Json, hash: string): Promise<Answer> {
  const { outcome, engineResult } = answer;
  if (outcome !== 'refused' || !engineResult.startsWith('tef')) return answer;
  return { ...answer, outcome: await verifyRefusal(transaction, hash, engineResult) };
}

async function attempt(request: Message, hash: string, mayBeTaken: boolean, { onDoubt }: Departure): Promise<Answer> {
  // How often the transaction may have been sent. If a node refuses it the second time, the first time may still have
  // succeeded.
  let departures = mayBeTaken ? 1 : 0;
  let silence: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  let giveUp = (_reason: Error) => {};
  const loss = new Promise<never>((_, reject) => {
    giveUp = reject;
  });
  const doubt = async () => {
    onDoubt?.();
    // The search also ends when the attempt is over.
    if (await withEachLedger(async () => isOver || (await isInLedger(hash)), { patience: PATIENCE_MS, atOnce: true }))
      giveUp(new Error('A ledger has the transaction, so the answer got lost.'));
  };
  const leave = () => {
    departures += 1;
    silence ??= setTimeout(doubt, LONGEST_SILENCE_MS);
  };
  NetworkService.on('connect', leave);
  try {
    if (NetworkService.isConnected()) leave();
    const reply = await Promise.race([NetworkService.send(request), loss]);
    const { engineResult, message } = answerOf(reply);
    const isTaken = takenBy(reply);
    const outcome = verdictOn({ code: engineResult, isError: 'error' in reply, isTaken, departures });
    if (outcome !== 'refused') onDoubt?.();
    return { outcome, engineResult, message };
  } catch (failure) {
    const outcome = departures > 0 ? 'unknown' : 'refused';
    return { outcome, engineResult: 'telFAILED', message: describeFailure(failure) };
  } finally {
    isOver = true;
    clearTimeout(silence);
    NetworkService.off('connect', leave);
  }
}

/** Returns the node's code and message about the submission. */
function answerOf(reply: Reply): { engineResult: string; message: string } {
  const failure = errorOf(reply);
  if (!failure) {
    const engineResult = codeOf(reply.engine_result);
    if (!engineResult) throw new Error('The node gave no result.');
    return { engineResult, message: quote(textOf(reply.engine_result_message) ?? '') };
  }
  const message = reply.error_message ?? reply.error_exception ?? reply.error_code;
  return { engineResult: failure, message: quote(String(message ?? '')) || 'NO_ERROR_DESCRIPTION' };
}

/** Looks at `accepted` and at the members that it summarises. One of them is enough. */
function takenBy(reply: Reply): boolean | undefined {
  const { accepted, applied, broadcast, kept, queued } = reply;
  if ([accepted, applied, broadcast, kept, queued].includes(true)) return true;
  return accepted === false ? false : undefined;
}
