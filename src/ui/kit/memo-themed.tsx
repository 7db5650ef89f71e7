/**
 * Spares controls the work of being drawn again with the same props, but never leaves one in the colours of an earlier
 * theme.
 */
import { type ComponentType, isValidElement, memo } from 'react';
import { StyleService } from '#/app/theme';

type Record_ = Record<string, unknown>;

export function memoThemed<Props extends object>(Control: ComponentType<Props>, areEqual = equalEntries) {
  const Memoized = memo(
    ({ props }: { props: Props; theme: string }) => <Control {...props} />,
    (before, after) => before.theme === after.theme && areEqual(before.props as Record_, after.props as Record_),
  );
  return (props: Props) => <Memoized props={props} theme={StyleService.getCurrentTheme()} />;
}

export function equalEntries(one: Record_, other: Record_, areEqual: (a: unknown, b: unknown) => boolean = Object.is) {
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => Object.hasOwn(other, key) && areEqual(one[key], other[key]))
  );
}

/** Compares lists and records by their values, and everything else, functions and elements too, by identity. */
export function deeplyEqual(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (isValidElement(one) || Object.getPrototypeOf(one) !== Object.getPrototypeOf(other)) return false;
  return equalEntries(one as Record_, other as Record_, deeplyEqual);
}
