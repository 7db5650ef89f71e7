/**
 * Asks the ledger or the backend for what a component shows: `useAnswer(address, loadHeldNFTs)`.
 */
import { useEffect, useRef, useState } from 'react';
import { needed } from '#/base/within';
import { afterInteractions } from '#/platform/interactions';
import { oneAtATime } from '#/platform/one-at-a-time';
import { useStandstill } from './standstill';
import { followReturns } from './use-returns';

interface Reply<Answer> {
  /** "failed" after an error, or after 20 seconds without an answer. A late answer still counts. */
  state: 'loading' | 'complete' | 'failed';
  /** The last answer. It stays while the same question is asked again. */
  answer?: Answer;
  /** The number of the attempt that has brought this answer. Earlier ones count only until then. */
  attempt?: number;
}

/**
 * Asks each new question. Nothing is asked while it is `undefined`. After a failure, the question is repeated as soon as
 * a node or the backend is back. While people sign a form, its answers stay as they are. `load` asks once more, and
 * resolves when people needn't wait any longer.
 */
export function useAnswer<Answer>(question: string | undefined, ask: (question: string) => Promise<Answer>) {
  const [reply, setReply] = useState<Reply<Answer> & { question?: string }>({ question, state: 'loading' });
  if (question !== undefined && question !== reply.question) setReply({ question, state: 'loading' });
  const attempts = useRef(0);
  const standstill = useStandstill();

  const tryOnce = async () => {
    if (question === undefined) return;
    attempts.current += 1;
    const attempt = attempts.current;
    const tell = async (news: Reply<Answer>) => {
      await standstill.whenOver();
      setReply((last) => {
        const isOld = question !== last.question || attempt < (last.attempt ?? 0);
        return isOld ? last : { ...last, ...news };
      });
    };
    const heard = ask(question).then((answer) => void tell({ state: 'complete', answer, attempt }));
    await needed(heard).catch(() => void tell({ state: 'failed' }));
  };
  const load = () => {
    setReply((last) => ({ ...last, state: 'loading' }));
    return tryOnce();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another question is a reason to ask.
  useEffect(() => {
    const opening = afterInteractions(load);
    return () => opening.cancel();
  }, [question]);

  const isMissing = question !== undefined && reply.state === 'failed';
  // People know of the failure, so `state` only changes if this attempt succeeds.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is still the same question.
  useEffect(() => (isMissing ? followReturns(oneAtATime(tryOnce)) : undefined), [isMissing]);

  return { state: reply.state, answer: reply.answer, load };
}
