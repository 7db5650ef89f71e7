/**
 * Appears in place of a screen that couldn't be drawn.
 */
import '#/platform/frame/page.css';
import { pressBackKey } from './back';

const texts = { title: 'This screen could not be shown', retry: 'Try again', back: 'Back' };

interface Props {
  error: unknown;
  /** `true` for the lock, which people can't leave. */
  isLock: boolean;
  onRetry: () => void;
}

export function ScreenFailure({ error, isLock, onRetry }: Props) {
  return (
    <div role="alert" className="notice">
      <h1>{texts.title}</h1>
      <p>{error instanceof Error ? error.message : String(error)}</p>
      <button type="button" onClick={onRetry}>
        {texts.retry}
      </button>
      {!isLock && (
        <button type="button" onClick={pressBackKey}>
          {texts.back}
        </button>
      )}
    </div>
  );
}
