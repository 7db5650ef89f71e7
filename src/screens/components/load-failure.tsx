/**
 * Says that something could not be loaded, and offers to try again.
 */
import { Localize } from '#/base/localize';
import { InfoMessage, type InfoMessageProps } from '#/ui/kit';

interface Props extends Pick<InfoMessageProps, 'type' | 'flat'> {
  label: string;
  onRetry: () => void;
}

export const LoadFailure = ({ onRetry, type = 'error', ...message }: Props) => (
  <InfoMessage
    {...message}
    actionButtonIcon="IconRefresh"
    actionButtonLabel={Localize.t('global.tryAgain')}
    onActionButtonPress={onRetry}
    type={type}
  />
);
