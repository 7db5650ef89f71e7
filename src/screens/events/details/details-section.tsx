/*
 * Lays out one captioned block of the details. Plain text is wrapped so that it can be selected,
 * while other children are drawn as they are.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AddressText, Caption } from '#/ui/kit';

interface DetailsSectionProps {
  label: string;
  /** If this is a text, people can select it. */
  children?: ReactNode;
}

export const DetailsSection = ({ label, children }: DetailsSectionProps) => (
  <View style={AppStyles.stretchSelf}>
    <Caption label={label} />
    {typeof children === 'string' ? (
      <Text selectable style={AppStyles.subtext}>
        {children}
      </Text>
    ) : (
      children
    )}
  </View>
);

/**
 * The child here is an element, not a string, so `DetailsSection` leaves the text to
 * `AddressText`.
 */
export const IdentifierSection = ({ label, children }: { label: string; children: string }) => (
  <DetailsSection label={label}>
    <AddressText isWhole>{children}</AddressText>
  </DetailsSection>
);
