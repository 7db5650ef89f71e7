/**
 * Says that something couldn't be loaded, and offers to try again.
 */
import { Localize } from '#/base/localize';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { InfoMessage, type InfoMessageProps } from '#/ui/kit';

interface Props extends Pick<InfoMessageProps, 'type' | 'flat'> {
  label: string;
  onRetry: () => void;
}

export function LoadFailure({ label, onRetry, type = 'error', flat }: Props) {
  useAnnouncement(label);
  return (
    <InfoMessage
      actionButtonIcon="IconRefresh"
      actionButtonLabel={Localize.t('global.tryAgain')}
      flat={flat}
      label={label}
      onActionButtonPress={onRetry}
      type={type}
    />
  );
}
