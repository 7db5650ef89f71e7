/**
 * The field for a derivation path. People can change three of its levels: m/44'/144'/account'/change/index.
 */
import { Component, createRef } from 'react';
import { Text, TextInput, View } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { inLatinDigits } from '#/base/written-number';
import { reveal } from '#/platform/reveal';
import { styles } from './styles';

const LEVELS = ['accountPath', 'changePath', 'addressIndex'] as const;
type Level = (typeof LEVELS)[number];

/** Each level consists of digits. An empty level counts as 0. */
export type DerivationPath = Record<Level, string>;

export interface DerivationPathInputProps {
  autoFocus?: boolean;
  /** After a path that isn't possible here, `isRefused` is `true` until people change the fields. */
  onChange?: (path: DerivationPath, isRefused: boolean) => void;
}

const EMPTY: DerivationPath = { accountPath: '', changePath: '', addressIndex: '' };
const BEFORE: Record<Level, string> = { accountPath: "m/44'/144'/", changePath: "'/", addressIndex: '/' };
const NAMES: Record<Level, string> = { accountPath: 'Account', changePath: 'Change', addressIndex: 'Index' };
const FOCUS_MS = 200;
/** The levels that never change, as people may type them. The apostrophes don't matter. */
const BEGINNING = 'm/44/144/';

/** The apostrophe of a level, and what other wallets and typographic texts use instead. */
const hardened = /['’‘‛′ʹʼ＇`´h]/gi;

/** Returns the key if the only change is one that isn't a digit. It may have replaced selected digits. */
function strayKeyIn(before: string, text: string): string | undefined {
  const [, start, key, end] = /^(\d*)(\D)(\d*)$/u.exec(text) ?? [];
  if (start === undefined || end === undefined) return undefined;
  const isOnlyChange = before.startsWith(start) && before.endsWith(end) && start.length + end.length <= before.length;
  return isOnlyChange ? key : undefined;
}

/**
 * Reads a path as other wallets write it. It may begin after the levels that never change, but not if it has an "m",
 * which stands for the root. If it has those levels, the last ones may be missing, which means 0.
 */
function readPath(text: string): DerivationPath | undefined {
  const path = inLatinDigits(text)
    .replace(/[\s\p{Cf}]/gu, '')
    .replace(hardened, "'");
  const levels = path.replace(/^m\//i, '');
  const isWhole = levels.startsWith("44'/144'/");
  if (levels !== path && !isWhole) return undefined;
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
  /** `true` if the last text isn't a path, or is a path that isn't possible here. */
  isRefused: boolean;
}

export class DerivationPathInput extends Component<DerivationPathInputProps, State> {
  override state: State = { path: EMPTY, isFocused: false, isRefused: false };
  private readonly fields = {
    accountPath: createRef<TextInput>(),
    changePath: createRef<TextInput>(),
    addressIndex: createRef<TextInput>(),
  };
  /** The part of `BEGINNING` that people have typed. The fields don't show it, because it stands before them. */
  private begun = '';
  /** `true` after a "/" behind the last level. */
  private isAtEnd = false;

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
    const next = LEVELS[LEVELS.indexOf(level) + 1];
    if (this.state.path[level] === '144' && this.isFixed(level)) {
      // People type the whole path. Its first levels never change, so the fields begin with the next one.
      this.take(EMPTY);
      this.goOn('accountPath');
    } else if (next) this.goOn(next);
    else this.isAtEnd = true;
  }

  /** `true` if the field has one of the levels that never change, which people type when they type the whole path. */
  private isFixed(level: Level): boolean {
    const { path } = this.state;
    const previous = LEVELS[LEVELS.indexOf(level) - 1];
    const before = previous ? path[previous] : '';
    return (path[level] === '44' && before === '') || (path[level] === '144' && before === '44');
  }

  /**
   * Reads the beginning of a path from the root, key by key. Returns `false` if people type something else. Another
   * beginning leads to other accounts, which the fields can't name.
   */
  private begin(level: Level, key: string): boolean {
    const begun = this.begun + key.toLowerCase();
    if (level !== 'accountPath' || key.length !== 1 || !begun.startsWith('m')) return false;
    const levels = begun.replace(hardened, '');
    if (!BEGINNING.startsWith(levels)) this.refuse(level);
    else {
      this.begun = levels === BEGINNING ? '' : levels;
      this.take(EMPTY);
    }
    return true;
  }

  /** Leaves the field, so that the rest of what people type isn't read as a path of its own. */
  private refuse(level: Level): void {
    this.take(EMPTY, true);
    this.fields[level].current?.blur();
  }

  private edit(level: Level, text: string): void {
    const typed = inLatinDigits(text).trim();
    if (this.begin(level, typed)) return;
    const { path } = this.state;
    const digits = typed.replace(/\D/g, '');
    const key = strayKeyIn(path[level], typed)?.replace(hardened, "'");
    // Only the account's level can have an apostrophe.
    const isHardened = key === "'" && level !== 'accountPath' && !this.isFixed(level);
    const isTooLong = this.isAtEnd && digits.length > path[level].length;
    this.begun = '';
    this.isAtEnd = false;
    // Any other text must be a complete path. Picking digits out of it could give another account.
    const isLevel = digits === typed || key !== undefined;
    const change = isLevel ? { [level]: digits } : (readLevel(level, typed) ?? readPath(typed));
    if (isHardened || isTooLong) this.refuse(level);
    // The keyboards of phones often don't tell which key was pressed, so the text has to.
    else if (key === '/') this.leave(level);
    else this.take({ ...path, ...change }, !change);
  }

  private take(path: DerivationPath, isRefused = false): void {
    this.setState({ path, isRefused });
    this.props.onChange?.(path, isRefused);
  }

  override render() {
    return (
      <>
        <View style={[styles.container, this.state.isFocused && styles.containerFocused]}>
          {LEVELS.map(this.renderLevel)}
        </View>
        {this.state.isRefused ? (
          // The field may be the last one that fits on the page.
          <View ref={reveal}>
            <Text role="alert" style={styles.refusal}>
              {Localize.t('account.derivationPathForm')}
            </Text>
          </View>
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
        onFocus={() => {
          this.begun = '';
          this.isAtEnd = false;
          this.setState({ isFocused: true });
        }}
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
