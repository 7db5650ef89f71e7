/**
 * The heading of a list of assets. People press it to choose another list.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Icon, TouchableDebounce } from '#/ui/kit';

interface Props {
  title: string;
  onPress: () => void;
  /** A button at the end of the line. */
  children?: ReactNode;
}

export function CategoryTitle({ title, onPress, children }: Props) {
  return (
    <View style={styles.line}>
      <TouchableDebounce aria-haspopup="dialog" onPress={onPress} style={styles.title} testID="category-title">
        <Text adjustsFontSizeToFit numberOfLines={1} style={[AppStyles.h5, styles.text]}>
          {title}
        </Text>
        <Icon name="IconChevronDown" size={22} style={AppStyles.imgColorGrey} />
      </TouchableDebounce>
      {children}
    </View>
  );
}

const styles = StyleService.create({
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: AppSizes.scale(33) },
  title: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: 5 },
  text: { flexShrink: 1 },
});
