/**
 * The dialog of the card reader. It asks which card is held to the phone, and for the codes of that card. The app never
 * gets these codes.
 */
import { useRef, useState } from 'react';
import { dialogs } from '#/platform/dialogs';
import { DialogField } from '#/platform/dialogs/dialog-field';
import dialogStyles from '#/platform/dialogs/dialogs.module.css';
import type { CodeKind, SimulatedCard } from './card';
import styles from './card-sheet.module.css';

interface Request {
  cards: SimulatedCard[];
  /** The id of the card that the command is meant for. Without it, any card will do. */
  cardId?: string;
  isOnlyRead?: boolean;
  /** The kind of code that the command sets. People have to type the new code twice. */
  newCode?: CodeKind;
  ended: AbortSignal;
}

export interface Held {
  card: SimulatedCard;
  /** The code that was typed last, or an empty text when the card needs none. */
  code: string;
}

/** Resolves when people have chosen a card and entered its codes. Rejects when they cancel or the session ends. */
export async function holdCard(request: Request): Promise<Held> {
  let close = () => {};
  try {
    return await new Promise<Held>((resolve, reject) => {
      const fail = (message: string) => reject(new Error(message));
      request.ended.addEventListener('abort', () => fail('The card session has ended.'));
      close = dialogs.sheet({
        label: 'Card reader',
        // A press on a card may sign a payment.
        isQuestion: true,
        draw: () => <CardSheet {...request} onHeld={resolve} onFail={fail} />,
        // Callers recognise a cancel by this text.
        onCancel: () => fail('The user cancelled the operation'),
      });
    });
  } finally {
    close();
  }
}

const texts = {
  note: 'These cards are simulated. Their keys lie unprotected in this browser.',
  cancel: 'Cancel',
  lose: 'Take the card away too soon',
  next: 'Continue',
};

interface Question {
  text: string;
  accepts: (code: string) => boolean;
  refusal: string;
  /** After a wrong answer, the question before this one is asked again. */
  goesBack?: boolean;
}

const shortestCode = 4;

function questionsOf(card: SimulatedCard, { isOnlyRead = false, newCode }: Request): Question[] {
  const code = card.codeNeeded(isOnlyRead);
  const questions: Question[] = [];
  if (code) {
    questions.push({
      text: `Enter the ${code} of this card`,
      accepts: (typed) => card.accepts(typed),
      refusal: `This ${code} is wrong.`,
    });
  }
  if (newCode) {
    let first = '';
    const keep = (typed: string) => {
      first = typed;
      return typed.length >= shortestCode;
    };
    const refusal = `It needs ${shortestCode} characters or more.`;
    questions.push(
      { text: `Choose a new ${newCode}`, accepts: keep, refusal },
      {
        text: `Type the new ${newCode} again`,
        accepts: (typed) => typed === first,
        refusal: 'The two were different.',
        goesBack: true,
      },
    );
  }
  return questions;
}

interface Props extends Request {
  onHeld: (held: Held) => void;
  onFail: (message: string) => void;
}

function CardSheet({ onHeld, onFail, ...request }: Props) {
  const { cards, cardId } = request;
  const [asked, setAsked] = useState<{ card: SimulatedCard; questions: Question[] }>();
  const wanted = cards.find(({ id }) => id === cardId);
  const heading = `Hold ${wanted ? `the ${wanted.name.toLowerCase()}` : 'a card'} to the phone`;

  const hold = (card: SimulatedCard) => {
    if (cardId && card.id !== cardId) return onFail('Wrong card');
    const questions = questionsOf(card, request);
    if (questions.length === 0) onHeld({ card, code: '' });
    else setAsked({ card, questions });
  };

  return (
    <div className={styles.panel}>
      {asked ? (
        <Codes questions={asked.questions} onDone={(code) => onHeld({ card: asked.card, code })} />
      ) : (
        <>
          <h2 className={dialogStyles.title}>{heading}</h2>
          <div className={styles.cards}>
            {cards.map((card) => (
              <button key={card.id} type="button" className={styles.card} onClick={() => hold(card)}>
                {card.name}
                <small>{card.isEmpty ? 'Empty' : 'Holds a key'}</small>
              </button>
            ))}
          </div>
        </>
      )}
      <div className={`${dialogStyles.buttons} ${dialogStyles.column} ${styles.actions}`}>
        <button
          type="button"
          className={`${dialogStyles.button} ${dialogStyles.plain}`}
          onClick={() => onFail('The user cancelled the operation')}
        >
          {texts.cancel}
        </button>
        <button type="button" className={styles.quiet} onClick={() => onFail('Card connection lost')}>
          {texts.lose}
        </button>
      </div>
      <p className={styles.note}>{texts.note}</p>
    </div>
  );
}

function Codes({ questions, onDone }: { questions: Question[]; onDone: (code: string) => void }) {
  const [index, setIndex] = useState(0);
  const [refusal, setRefusal] = useState('');
  const input = useRef<HTMLInputElement>(null);
  const question = questions[index];

  const answer = () => {
    if (!input.current || !question) return;
    const typed = input.current.value;
    input.current.value = '';
    // After a click, the button has the focus.
    input.current.focus();
    const isAccepted = question.accepts(typed);
    setRefusal(isAccepted ? '' : question.refusal);
    if (!isAccepted) setIndex(question.goesBack ? index - 1 : index);
    else if (index + 1 < questions.length) setIndex(index + 1);
    else onDone(typed);
  };

  return (
    <div className={styles.codes}>
      <h2 className={dialogStyles.title}>{question?.text}</h2>
      <DialogField ref={input} aria-label={question?.text} isSecret onSubmit={answer} />
      <p role="alert" className={styles.refusal}>
        {refusal}
      </p>
      <button type="button" className={`${dialogStyles.button} ${dialogStyles.primary}`} onClick={answer}>
        {texts.next}
      </button>
    </div>
  );
}
