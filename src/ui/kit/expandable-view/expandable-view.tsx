/**
 * A block with a title. The button at its bottom opens and closes the content.
 */
import { type ReactNode, useState } from 'react';
import { Animated, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface ExpandableViewProps {
  title?: string;
  titleStyle?: StyleProp<TextStyle>;
  /** `true` if the block is open at the start. Later changes have no effect. */
  expanded?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const MOVE_MS = 300;

export function ExpandableView({
  title,
  titleStyle,
  containerStyle,
  contentContainerStyle,
  ...props
}: ExpandableViewProps) {
  const [isExpanded, setIsExpanded] = useState(props.expanded ?? false);
  const [isMoving, setIsMoving] = useState(false);
  const [openness] = useState(() => new Animated.Value(isExpanded ? 1 : 0));
  const [height, setHeight] = useState(0);

  const toggle = () => {
    setIsMoving(true);
    Animated.timing(openness, { toValue: isExpanded ? 0 : 1, duration: MOVE_MS, useNativeDriver: false }).start(
      ({ finished }) => {
        if (!finished) return;
        setIsMoving(false);
        setIsExpanded(!isExpanded);
      },
    );
  };

  // The block only has a fixed height while it moves. When it is open, it grows with its content.
  const isClosed = !isExpanded && !isMoving;
  const area = isMoving
    ? { height: openness.interpolate({ inputRange: [0, 1], outputRange: [0, height] }), opacity: openness }
    : isClosed && styles.closed;

  return (
    <View style={[styles.container, containerStyle]}>
      <View style={styles.title}>
        <Text style={[styles.titleText, titleStyle]}>{title}</Text>
      </View>
      <Animated.View aria-hidden={isClosed} style={[styles.area, area]}>
        <View
          onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
          style={[styles.content, contentContainerStyle]}
        >
          {props.children}
        </View>
      </Animated.View>
      <TouchableDebounce accessibilityLabel={title} aria-expanded={isExpanded} onPress={toggle} style={styles.footer}>
        <Icon name={isExpanded ? 'IconChevronUp' : 'IconChevronDown'} size={20} style={styles.icon} />
      </TouchableDebounce>
    </View>
  );
}
