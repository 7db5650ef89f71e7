/**
 * The session log, which helps people to report an error.
 */
import { Component } from 'react';
import { FlatList, Linking, Text } from 'react-native';
import { ActionSheet, Prompt } from '#/app/dialogs';
import { copyText } from '#/app/dialogs/copy-text';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { AppConfig, AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { type LogEntry, LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { styles as shared } from '#/screens/settings/styles';
import { EmptyState } from '#/ui/kit';
import { normalizeLog, textOfLog } from './log-text';

export class SessionLogView extends Component {
  static screenName = AppScreens.Settings.SessionLog;
  static options: Options = { bottomTabs: { visible: false } };

  private showMenu = (): void => {
    // Belongs together with `actions` by position, and `destructiveButtonIndex` 2 points at
    // clearing. Reordering one of them means changing all three.
    const options = ['global.copy', 'settings.sendMail', 'settings.clearLogs'] as const;
    const actions = [this.copyToClipboard, this.sendEmail, this.clear];
    // The optional call does nothing for an index without an action.
    ActionSheet({ options: options.map((key) => Localize.t(key)), destructiveButtonIndex: 2 }, (index) =>
      actions[index]?.(),
    );
  };

  private copyToClipboard = (): void => {
    void copyText(textOfLog(LoggerService.getLogs()), Localize.t('settings.logsCopiedToClipboard'));
  };

  private sendEmail = async (): Promise<void> => {
    // The encoding is needed because line breaks, `&` and `#` in the log would otherwise break or
    // cut off the body of the address.
    const body = encodeURIComponent(textOfLog(LoggerService.getLogs()));
    try {
      await Linking.openURL(`mailto:${AppConfig.supportEmail}?subject=SessionLogs&body=${body}`);
    } catch {
      // Reached if the system can't open the address, for example without a mail app.
      Prompt(Localize.t('global.error'), Localize.t('settings.canNotSendLogsByEmail'));
    }
  };

  private clear = (): void => {
    LoggerService.clearLogs();
    // The log lives in `LoggerService` and not in the state, so React wouldn't notice that it is
    // empty now. For the same reason, new entries appear only with the next rendering.
    this.forceUpdate();
  };

  override render() {
    return (
      <Frame
        action={{ icon: 'IconMoreHorizontal', onPress: this.showMenu, testID: 'menu-button' }}
        testID="session-log-view"
        title={Localize.t('settings.sessionLog')}
      >
        <FlatList
          contentContainerStyle={[AppStyles.listContent, shared.list]}
          data={LoggerService.getLogs()}
          keyExtractor={(_, index) => `row-${index}`}
          ListEmptyComponent={<EmptyState text={Localize.t('settings.noLogs')} />}
          renderItem={({ item }) => <LogLine {...item} />}
        />
      </Frame>
    );
  }
}

/**
 * Shows the level in the head of the line, which the copied or mailed text leaves out. The data is
 * written by the same `normalizeLog` in both.
 */
function LogLine({ timestamp, level, message, data }: LogEntry) {
  return (
    <Text selectable style={[styles.line, styles[level]]}>
      <Text style={styles.head}>{`[${timestamp}][${level}] `}</Text>
      {`${message} ${normalizeLog(data)}`}
    </Text>
  );
}

/**
 * `debug`, `warn` and `error` are looked up by the entry's level, so their names have to match the
 * levels of the logger.
 */
const styles = StyleService.create({
  line: { fontFamily: AppFonts.base.family, fontSize: AppFonts.base.size * 0.7 },
  head: { fontFamily: AppFonts.base.familyBold },
  debug: { color: '$textPrimary' },
  warn: { color: '$orange' },
  error: { color: '$red' },
});
