/**
 * A coloured box with a hint or a warning. If people can do something about it, it has a button.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import type { ImageName } from '#/app/theme';
import { AppStyles } from '#/app/theme';
import { Button } from '#/ui/kit/button/button';
import { Icon } from '#/ui/kit/icon/icon';
import { memoThemed } from '#/ui/kit/memo-themed';
import { OnTint } from '#/ui/kit/on-tint';
import { styles } from './styles';

/**
 * The keys are the kinds that `type` accepts, the values the names of text styles in `AppStyles`.
 * A new kind also needs two entries in `styles`, such as `info` and `infoIcon`, because both are
 * looked up by the kind's name.
 */
const textColors = {
  info: 'colorBlue',
  warning: 'colorOrange',
  error: 'colorRed',
  success: 'colorGreen',
  neutral: 'colorGrey',
} as const;

export interface InfoMessageProps {
  /**
   * Without a kind, the box gets no ground from here, and the label and the icon get no colour of
   * a kind.
   */
  type?: keyof typeof textColors;
  /**
   * An empty string counts as no label, so children are drawn if there are any.
   */
  label?: string;
  /** Drawn if there is no label. */
  children?: ReactNode;
  /** Replaces the text colour of this kind. */
  labelStyle?: StyleProp<TextStyle>;
  /**
   * Also aligns the label: to the left beside an icon, centred without one.
   */
  icon?: ImageName;
  iconSize?: number;
  /** Gives the box square corners. */
  flat?: boolean;
  /**
   * Comes last, so it can replace the ground of the kind and the corners that `flat` sets.
   */
  containerStyle?: StyleProp<ViewStyle>;
  /**
   * Any string shows the button, even an empty one. Without a string there is no button, whatever
   * the other button props say.
   */
  actionButtonLabel?: string;
  actionButtonIcon?: ImageName;
  actionButtonIconSize?: number;
  isActionButtonLoading?: boolean;
  /**
   * Takes the button away although it has a label.
   */
  hideActionButton?: boolean;
  onActionButtonPress?: () => void;
}

/**
 * `OnTint` is set around the button alone, so children drawn in place of the label don't get that
 * value from here.
 */
function PlainInfoMessage({ type, label, icon, ...props }: InfoMessageProps) {
  return (
    <View style={[styles.container, props.flat && styles.containerFlat, type && styles[type], props.containerStyle]}>
      <View style={styles.contentContainer}>
        {icon && (
          <View style={styles.iconContainer}>
            <Icon name={icon} size={props.iconSize ?? 20} style={type && styles[`${type}Icon`]} />
          </View>
        )}
        {props.children && !label ? (
          props.children
        ) : (
          <View style={styles.labelContainer}>
            <Text
              style={[
                styles.label,
                props.labelStyle ?? (type && AppStyles[textColors[type]]),
                icon ? AppStyles.textLeftAligned : AppStyles.textCenterAligned,
              ]}
            >
              {label}
            </Text>
          </View>
        )}
      </View>
      {typeof props.actionButtonLabel === 'string' && !props.hideActionButton && (
        <OnTint value={true}>
          <Button
            icon={props.actionButtonIcon}
            iconSize={props.actionButtonIconSize}
            isLoading={props.isActionButtonLoading}
            label={props.actionButtonLabel}
            light
            onPress={props.onActionButtonPress}
            roundedSmallBlock
            style={styles.moreInfoButton}
          />
        </OnTint>
      )}
    </View>
  );
}

export const InfoMessage = memoThemed(PlainInfoMessage);
