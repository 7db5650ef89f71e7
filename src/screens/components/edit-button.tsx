/**
 * A button with a pencil, beside what it changes.
 */
import { Localize } from '#/base/localize';
import { Button, type ButtonProps } from '#/ui/kit';

interface EditButtonProps extends Pick<ButtonProps, 'iconSize' | 'onPress' | 'testID'> {
  /** What people can change, such as "Amount". Screen readers say it. */
  subject: string;
}

export const EditButton = ({ subject, iconSize = 16, ...props }: EditButtonProps) => (
  <Button
    accessibilityLabel={`${Localize.t('global.edit')}: ${subject}`}
    icon="IconEdit"
    iconSize={iconSize}
    light
    roundedMini
    {...props}
  />
);
