import type { ReactNode } from 'react';
import { type ImageStyle, type StyleProp, Text, type TextStyle, View } from 'react-native';
import type { Images } from '#/app/theme';
import { AppStyles } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export type HeaderPosition = 'left' | 'center' | 'right';

/** The names of buttons that only show an icon. Screen readers say them. */
const ICON_NAMES = {
  IconChevronLeft: 'global.back',
  IconX: 'global.close',
  IconCheck: 'global.done',
  IconPlus: 'global.add',
  IconSearch: 'global.search',
  IconFilter: 'global.filter',
  IconMoreHorizontal: 'global.moreOptions',
  IconRefresh: 'global.update',
  IconReorder: 'home.changeOrder',
  IconHelpCircle: 'global.moreInfo',
  IconTabBarSettingsSelected: 'global.settings',
} satisfies Partial<Record<keyof typeof Images, TranslationKey>>;

export interface SlotContent {
  text?: string;
  textStyle?: StyleProp<TextStyle>;
  icon?: keyof typeof ICON_NAMES;
  iconSize?: number;
  iconStyle?: StyleProp<ImageStyle>;
  onPress?: () => void;
  testID?: string;
  /** Drawn after the text and the icon. */
  extraComponent?: ReactNode;
  /** Draws the whole slot, instead of the text and the icon. */
  render?: () => ReactNode;
}

interface HeaderSlotProps {
  content?: SlotContent | (() => ReactNode);
  position: HeaderPosition;
  /** The slot's part of the row's width. */
  share: number;
  /** `true` for the slot that gets all free room. The content of the other slots may be wider than they are. */
  isWide: boolean;
  /** Keeps the title away from its neighbours. */
  inset?: boolean;
}

export function HeaderSlot({ content, position, share, isWide, inset }: HeaderSlotProps) {
  if (typeof content === 'function') return content();
  if (content?.render) return content.render();

  const width = isWide && position === 'center' ? styles.title : { flex: share };
  const frame = [styles.slot, content?.icon && styles.besideTitle, styles[position], width, inset && styles.inset];
  const body = content && <SlotBody content={content} isRight={position === 'right'} isWide={isWide} />;
  if (!content?.onPress) {
    return (
      <View style={frame} testID={content?.testID}>
        {body}
      </View>
    );
  }
  return (
    <TouchableDebounce
      accessibilityLabel={content.text ?? (content.icon && Localize.t(ICON_NAMES[content.icon]))}
      activeOpacity={0.8}
      hitSlop={{ left: 20, right: 20 }}
      onPress={content.onPress}
      style={frame}
      testID={content.testID}
    >
      {body}
    </TouchableDebounce>
  );
}

function SlotBody({ content, isRight, isWide }: { content: SlotContent; isRight: boolean; isWide: boolean }) {
  const { text, textStyle, icon, iconSize = 30, iconStyle, extraComponent, onPress } = content;
  const title = text ? (
    <Text
      // Each title is a new element. If only the text of a heading changed while it has the focus, a screen reader
      // would read the heading again.
      key={text}
      accessibilityRole={onPress || icon ? undefined : 'header'}
      adjustsFontSizeToFit
      minimumFontScale={0.6}
      numberOfLines={1}
      style={[icon ? AppStyles.pbold : AppStyles.h5, styles.text, textStyle]}
    >
      {text}
    </Text>
  ) : null;
  const picture = icon ? (
    <Icon
      name={icon}
      size={iconSize}
      style={[
        styles.icon,
        icon === 'IconChevronLeft' && styles.back,
        isRight && text ? AppStyles.marginLeftSml : null,
        iconStyle,
      ]}
    />
  ) : null;
  return (
    <>
      <View style={[styles.body, isWide && styles.bodyWide]}>
        {isRight ? title : picture}
        {isRight ? picture : title}
      </View>
      {extraComponent}
    </>
  );
}
