/**
 * The field for a derivation path. People can change three of its levels: m/44'/144'/account'/change/index.
 */
import { Component, createRef } from 'react';
import { Text, TextInput, View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { inLatinDigits } from '#/base/written-number';
import { styles } from './styles';

const LEVELS = ['accountPath', 'changePath', 'addressIndex'] as const;
type Level = (typeof LEVELS)[number];

/** Each level consists of digits. An empty level counts as 0. */
export type DerivationPath = Record<Level, string>;

export interface DerivationPathInputProps {
  autoFocus?: boolean;
  onChange?: (path: DerivationPath) => void;
}

const EMPTY: DerivationPath = { accountPath: '', changePath: '', addressIndex: '' };
const BEFORE: Record<Level, string> = { accountPath: "m/44'/144'/", changePath: "'/", addressIndex: '/' };
const NAMES: Record<Level, string> = { accountPath: 'Account', changePath: 'Change', addressIndex: 'Index' };
const FOCUS_MS = 200;

/** The characters that other wallets and typographic texts use instead of a level's apostrophe. */
const hardened = /[’‘‛′ʹʼ＇`´h]/gi;

/** Returns `true` if the only change is one key that isn't a digit. It may have replaced selected digits. */
function isStrayKey(before: string, text: string): boolean {
  const [, start, end] = /^(\d*)\D(\d*)$/u.exec(text) ?? [];
  if (start === undefined || end === undefined) return false;
  return before.startsWith(start) && before.endsWith(end) && start.length + end.length <= before.length;
}

/**
 * Reads a path as other wallets write it. It may begin after the levels that never change. If it has those, the last
 * levels may be missing, which means 0.
 */
function readPath(text: string): DerivationPath | undefined {
  const levels = inLatinDigits(text)
    .replace(/[\s\p{Cf}]/gu, '')
    .replace(hardened, "'")
    .replace(/^m\//i, '');
  const isWhole = levels.startsWith("44'/144'/");
  const found = /^(\d+)'(?:\/(\d+))?(?:\/(\d+))?$/.exec(isWhole ? levels.slice("44'/144'/".length) : levels);
  if (!found) return undefined;
  const [, accountPath = '', changePath = '', addressIndex = ''] = found;
  return isWhole || addressIndex ? { accountPath, changePath, addressIndex } : undefined;
}

/** Reads a single level as other wallets write it. Only the account's level has an apostrophe there. */
function readLevel(level: Level, text: string): Partial<DerivationPath> | undefined {
  const [, digits] = /^(\d+)'$/.exec(text.replace(hardened, "'")) ?? [];
  return level === 'accountPath' && digits ? { accountPath: digits } : undefined;
}

interface State {
  path: DerivationPath;
  isFocused: boolean;
  /** `true` if the last pasted text isn't a path, or is a path that isn't possible here. */
  isRefused: boolean;
}

export class DerivationPathInput extends Component<DerivationPathInputProps, State> {
  override state: State = { path: EMPTY, isFocused: false, isRefused: false };
  private readonly fields = {
    accountPath: createRef<TextInput>(),
    changePath: createRef<TextInput>(),
    addressIndex: createRef<TextInput>(),
  };

  override componentDidMount(): void {
    if (this.props.autoFocus) setTimeout(this.focus, FOCUS_MS);
  }

  focus = (): void => this.fields.accountPath.current?.focus();

  /** Gives the focus to the level and selects its digits, so that people replace them when they type on. */
  private goOn(level: Level): void {
    const field = this.fields[level].current;
    field?.focus();
    field?.setSelection(0, this.state.path[level].length);
  }

  /** Called when people have typed a "/" after the level. */
  private leave(level: Level): void {
    const { path } = this.state;
    const position = LEVELS.indexOf(level);
    const previous = LEVELS[position - 1];
    const next = LEVELS[position + 1];
    if (previous && path[previous] === '44' && path[level] === '144') {
      // People type the whole path. Its first levels never change, so the fields begin with the next one.
      this.take(EMPTY);
      this.goOn('accountPath');
    } else if (next) this.goOn(next);
  }

  private edit(level: Level, text: string): void {
    const typed = inLatinDigits(text).trim();
    const digits = typed.replace(/\D/g, '');
    const isStray = isStrayKey(this.state.path[level], typed);
    // Any other text must be a complete path. Picking digits out of it could give another account.
    const isLevel = digits === typed || isStray;
    const change = isLevel ? { [level]: digits } : (readLevel(level, typed) ?? readPath(typed));
    this.setState({ isRefused: !change });
    // The keyboards of phones often don't tell which key was pressed, so the text has to.
    if (isStray && typed.includes('/')) this.leave(level);
    else if (change) this.take({ ...this.state.path, ...change });
  }

  private take(path: DerivationPath): void {
    this.setState({ path });
    this.props.onChange?.(path);
  }

  override render() {
    return (
      <>
        <View style={[styles.container, this.state.isFocused && styles.containerFocused]}>
          {LEVELS.map(this.renderLevel)}
        </View>
        {this.state.isRefused ? (
          <Text role="alert" style={styles.refusal}>
            {Localize.t('scan.theClipboardDataIsNotWhatWeExpect')}
          </Text>
        ) : null}
      </>
    );
  }

  private renderLevel = (level: Level, position: number) => {
    const previous = LEVELS[position - 1];
    const next = LEVELS[position + 1];
    return [
      <Text key={`before-${level}`} style={styles.fixed}>
        {BEFORE[level]}
      </Text>,
      <TextInput
        key={level}
        ref={this.fields[level]}
        accessibilityLabel={NAMES[level]}
        autoComplete="off"
        blurOnSubmit={next ? false : undefined}
        keyboardType="number-pad"
        onBlur={() => this.setState({ isFocused: false })}
        onFocus={() => this.setState({ isFocused: true })}
        onChangeText={(text) => this.edit(level, text)}
        onKeyPress={(event) => {
          // The state doesn't include this key yet. So the Backspace that deletes the last digit doesn't leave the
          // field.
          if (event.nativeEvent.key !== 'Backspace' || !previous || this.state.path[level] !== '') return;
          // Otherwise the other field would get this key, too.
          event.preventDefault();
          this.fields[previous].current?.focus();
        }}
        // Moves the focus at once, because people may already be typing the next digit.
        onSubmitEditing={next && (() => this.goOn(next))}
        placeholder="0"
        placeholderTextColor={StyleService.value('$textSecondary')}
        returnKeyType={next ? 'next' : 'done'}
        style={styles.level}
        value={this.state.path[level]}
      />,
    ];
  };
}
