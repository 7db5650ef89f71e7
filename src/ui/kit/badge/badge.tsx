/**
 * A small coloured label: free text, or one of a fixed set of kinds.
 */
import { type ColorValue, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { AppColors, AppFonts, type ColorReference, ColorUtils, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';

/**
 * The values must equal the keys of `kinds`, because `Badge` looks its `type` up there.
 */
export const BadgeType = {
  Bithomp: 'bithomp',
  Xrplns: 'xrplns',
  Xrpscan: 'xrpscan',
  Payid: 'payid',
  Fioprotocol: 'fioprotocol',
  Contacts: 'contacts',
  Accounts: 'accounts',
  Success: 'success',
  Planned: 'planned',
  Open: 'open',
  Count: 'count',
} as const;
/**
 * Shares its name with the object, so one import serves as both value and type. A value added
 * above widens this union, and `kinds` then doesn't compile until it has an entry for it.
 */
export type BadgeType = (typeof BadgeType)[keyof typeof BadgeType];

interface Kind {
  color: ColorReference;
  /**
   * Written as it is in every language, and preferred to `key` if a kind has both.
   */
  text?: string;
  /**
   * Translated only when the badge is drawn, not when this module loads.
   */
  key?: TranslationKey;
}

/**
 * `count` has neither text nor key, so without a `label` it is drawn as a coloured box with
 * nothing in it.
 */
const kinds: Record<BadgeType, Kind> = {
  bithomp: { color: '$brandBithomp', text: 'Bithomp' },
  xrplns: { color: '$brandXrplns', text: 'XRPLNS' },
  xrpscan: { color: '$brandXrpscan', text: 'XRPScan' },
  payid: { color: '$brandPayid', text: 'PayString' },
  fioprotocol: { color: '$brandFIO', text: 'FIO' },
  contacts: { color: '$blue', key: 'global.contact' },
  accounts: { color: '$blue', text: 'Myself' },
  success: { color: '$green', key: 'global.success' },
  planned: { color: '$blue', key: 'events.eventTypePlanned' },
  open: { color: '$grey', key: 'events.eventTypeOpen' },
  count: { color: '$grey' },
};

const sizes = { small: AppFonts.small.size * 0.7, medium: AppFonts.small.size, large: AppFonts.base.size };

export interface BadgeProps {
  /** A `BadgeType`, or any source that the backend names. An unknown source has no colour and no text. */
  type?: string;
  /** Replaces the usual text of this kind. */
  label?: string;
  size?: keyof typeof sizes;
  /** Replaces the usual colour of this kind. */
  color?: ColorValue;
  onPress?: () => void;
  containerStyle?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
  testID?: string;
}

export function Badge({ type, label, size = 'small', color, ...props }: BadgeProps) {
  // `hasOwn` keeps out names that every object inherits: a `type` of "toString" would otherwise
  // find a function instead of a kind. The check also justifies the cast.
  const kind = type && Object.hasOwn(kinds, type) ? kinds[type as BadgeType] : undefined;
  // With `||`, an empty `label` counts as none: `contacts` with "" still shows the translation of
  // `global.contact`.
  const text = label || kind?.text || (kind?.key && Localize.t(kind.key));
  // Stays `undefined` for an unknown type without `color`, so the container gets no ground and the
  // label remains white.
  const ground = color ?? (kind && StyleService.value(kind.color));
  return (
    <TouchableDebounce
      activeOpacity={0.8}
      onPress={props.onPress}
      style={[styles.container, { backgroundColor: ground }, props.containerStyle]}
      testID={props.testID}
    >
      {text ? (
        <Text
          adjustsFontSizeToFit
          numberOfLines={1}
          style={[styles.label, { fontSize: sizes[size] }, isBright(ground) && styles.darkLabel, props.labelStyle]}
        >
          {text}
        </Text>
      ) : null}
    </TouchableDebounce>
  );
}

/**
 * Only texts that begin with "#" are measured. For another form, such as "red" or a platform
 * colour object, the label keeps its white.
 */
const isBright = (ground?: ColorValue) =>
  typeof ground === 'string' && ground.startsWith('#') && ColorUtils.TextContrast(ground) === 'dark';

/** These colours are the same in every theme. */
const styles = StyleSheet.create({
  container: { paddingHorizontal: 5, paddingVertical: 1, borderRadius: 5, marginLeft: 5, alignSelf: 'center' },
  label: { color: AppColors.white, fontFamily: AppFonts.base.familyBold },
  darkLabel: { color: AppColors.black },
});
