/**
 * The large title of a tab. It doesn't load the whole kit, because the Settings tab is part of every start.
 */
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Header, type HeaderProps } from '#/ui/kit/header/header';

interface TabHeaderProps {
  title: string;
  /** Shown at the end of the header. */
  action?: HeaderProps['rightComponent'];
}

export const TabHeader = ({ title, action }: TabHeaderProps) => (
  <Header
    containerStyle={AppStyles.headerContainer}
    leftComponent={{ text: title, textStyle: styles.title }}
    placement="left"
    rightComponent={action}
  />
);

const styles = StyleService.create({
  title: { fontFamily: AppFonts.h3.family, fontSize: AppFonts.h3.size, color: '$textPrimary' },
});
