/**
 * The base class of settings screens. A screen describes its sections, and is drawn again when a setting changes.
 */

import type { ReactElement } from 'react';
import { View } from 'react-native';
import type { Options } from '#/platform/navigation';
import { Page } from '#/screens/components/page';
import { type SettingsItem, SettingsRows } from '#/screens/components/settings-rows';
import { followSettings } from '#/screens/components/use-setting';
import type { Core } from '#/storage/models/core';
import { CoreRepository } from '#/storage/repositories';
import { Caption, InfoMessage, type InfoMessageProps } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

export interface SettingsSection {
  title: string;
  rows: SettingsItem[];
}

export abstract class SettingsScreen<State = object> extends Closable<object, State> {
  static options: Options = { bottomTabs: { visible: false } };

  protected abstract readonly testID: string;
  protected abstract title(): string;
  protected abstract sections(core: Core): SettingsSection[];

  override componentDidMount(): void {
    this.untilClosed(followSettings('all', () => this.forceUpdate()));
  }

  override render() {
    return (
      <Page testID={this.testID} title={this.title()}>
        {this.sections(CoreRepository.getSettings()).map(({ title, rows }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a new language changes its title, and its rows must stay.
          <View key={index} style={index > 0 && styles.section}>
            <Caption label={title} />
            <SettingsRows rows={rows} />
          </View>
        ))}
      </Page>
    );
  }
}

/** Explains the row above it. It is as wide as the screen. */
export const note = (type: InfoMessageProps['type'], label: string): ReactElement => (
  <InfoMessage containerStyle={styles.note} flat key={label} label={label} type={type} />
);
