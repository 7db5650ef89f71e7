/**
 * A long text that is cut off after a few lines. A button opens it.
 */
import { useState } from 'react';
import { type StyleProp, Text, type TextStyle, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface ReadMoreProps {
  numberOfLines: number;
  textStyle?: StyleProp<TextStyle>;
  /** Called when people open or close the text. */
  onToggle?: (isOpen: boolean) => void;
  children?: string;
}

export function ReadMore({ numberOfLines, textStyle, onToggle, children }: ReadMoreProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [cutHeight, setCutHeight] = useState(0);
  const [fullHeight, setFullHeight] = useState(0);
  const isMeasured = cutHeight > 0 && fullHeight > 0;
  const toggle = () => {
    setIsOpen(!isOpen);
    onToggle?.(!isOpen);
  };

  return (
    <View style={isMeasured ? null : styles.unmeasured}>
      <Text
        numberOfLines={isOpen ? undefined : numberOfLines}
        onLayout={({ nativeEvent }) => isOpen || setCutHeight(nativeEvent.layout.height)}
        style={textStyle}
      >
        {children}
      </Text>
      {/* The whole text is always measured, because it needs more lines when its place becomes narrower. */}
      <View aria-hidden style={styles.measured}>
        <Text onLayout={({ nativeEvent }) => setFullHeight(nativeEvent.layout.height)} style={textStyle}>
          {children}
        </Text>
      </View>
      {isMeasured && (isOpen || cutHeight < fullHeight) && (
        <TouchableDebounce activeOpacity={0.8} onPress={toggle} style={styles.footer}>
          <Text style={styles.footerText}>{Localize.t(isOpen ? 'global.readLess' : 'global.readMore')}</Text>
          <Icon name={isOpen ? 'IconChevronUp' : 'IconChevronDown'} size={21} style={AppStyles.imgColorGrey} />
        </TouchableDebounce>
      )}
    </View>
  );
}
