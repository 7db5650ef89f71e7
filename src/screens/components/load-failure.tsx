/**
 * Says that something couldn't be loaded, and offers to try again.
 */
import { Localize } from '#/base/localize';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { InfoMessage, type InfoMessageProps } from '#/ui/kit';

interface Props extends Pick<InfoMessageProps, 'type' | 'flat'> {
  label: string;
  /** The label of the button. The default is "Try again". */
  action?: string;
  onRetry: () => void;
}

export function LoadFailure({ label, action = Localize.t('global.tryAgain'), onRetry, type = 'error', flat }: Props) {
  useAnnouncement(label);
  return (
    <InfoMessage
      actionButtonIcon="IconRefresh"
      actionButtonLabel={action}
      flat={flat}
      label={label}
      onActionButtonPress={onRetry}
      type={type}
    />
  );
}
