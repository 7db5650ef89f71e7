/**
 * Draws a control again only if its props or the theme have changed.
 */
import { type ComponentType, isValidElement, memo } from 'react';
import { StyleService } from '#/app/theme';

export function memoThemed<Props extends object>(Control: ComponentType<Props>, areEqual = equalEntries) {
  const Memoized = memo(
    ({ props }: { props: Props; theme: string }) => <Control {...props} />,
    (before, after) => before.theme === after.theme && areEqual(before.props, after.props),
  );
  return (props: Props) => <Memoized props={props} theme={StyleService.getCurrentTheme()} />;
}

function equalEntries(one: object, other: object, areEqual: (a: unknown, b: unknown) => boolean = Object.is): boolean {
  const [entries, others] = [Object.entries(one), new Map<string, unknown>(Object.entries(other))];
  return (
    entries.length === others.size &&
    entries.every(([name, value]) => others.has(name) && areEqual(value, others.get(name)))
  );
}

/**
 * Compares lists and records by their values. Everything else, such as a function or an element, must be the same
 * object.
 */
export function deeplyEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (isValidElement(one) || Object.getPrototypeOf(one) !== Object.getPrototypeOf(other)) return false;
  return equalEntries(one, other, deeplyEqual);
}
