/**
 * The colours of the buttons. Each row except the first belongs to a flag. If several flags are set, the last one wins.
 */
import { type ColorReference, StyleService } from '#/app/theme';
import type { LoadingIndicatorProps } from '#/ui/kit/loading-indicator/loading-indicator';

interface Colors {
  ground: ColorReference;
  /** The background where the usual one couldn't be seen. See `OnTint`. */
  groundOnTint?: ColorReference;
  text: ColorReference;
  icon: ColorReference;
  spinner: LoadingIndicatorProps['color'];
}

const rows = {
  usual: { ground: '$blue', text: '$white', icon: '$white', spinner: 'light' },
  transparent: { ground: '$transparent', text: '$white', icon: '$white', spinner: 'light' },
  secondary: { ground: '$grey', text: '$white', icon: '$white', spinner: 'light' },
  light: {
    ground: '$tint',
    groundOnTint: '$lightGrey',
    text: '$textPrimary',
    icon: '$textPrimary',
    spinner: 'default',
  },
  contrast: {
    ground: '$contrast',
    text: '$textContrast',
    icon: '$textContrast',
    // In dark themes, the background of this button is white.
    spinner: StyleService.select({ light: 'light', dark: 'dark' }),
  },
  // White text can't be read on these colours.
  red: { ground: '$red', text: '$black', icon: '$black', spinner: 'dark' },
  green: { ground: '$green', text: '$black', icon: '$black', spinner: 'dark' },
  orange: { ground: '$orange', text: '$black', icon: '$black', spinner: 'dark' },
} satisfies Record<string, Colors>;

export type ColorFlag = Exclude<keyof typeof rows, 'usual'>;

const names = Object.keys(rows) as (keyof typeof rows)[];

export function buttonColors(flags: Partial<Record<ColorFlag, boolean>>, isOnTint: boolean) {
  const name = names.findLast((name) => name !== 'usual' && flags[name]) ?? 'usual';
  const { ground, groundOnTint = ground, text, icon, spinner }: Colors = rows[name];
  return {
    ground: { backgroundColor: StyleService.value(isOnTint ? groundOnTint : ground) },
    text: { color: StyleService.ink(text) },
    icon: { tintColor: StyleService.ink(icon) },
    spinner: StyleService.value(spinner),
  };
}
