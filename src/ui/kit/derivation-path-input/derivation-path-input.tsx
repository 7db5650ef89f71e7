/**
 * The variable levels of a derivation path: m/44'/144'/account'/change/index.
 */
import { Component, createRef } from 'react';
import { Text, TextInput, View } from 'react-native';
import { StyleService } from '#/app/theme';
import { inLatinDigits } from '#/base/written-number';
import { styles } from './styles';

const LEVELS = ['accountPath', 'changePath', 'addressIndex'] as const;
type Level = (typeof LEVELS)[number];

/** Digits only. An empty level counts as 0. */
export type DerivationPath = Record<Level, string>;

export interface DerivationPathInputProps {
  autoFocus?: boolean;
  onChange?: (path: DerivationPath) => void;
}

const BEFORE: Record<Level, string> = { accountPath: "m/44'/144'/", changePath: "'/", addressIndex: '/' };
const NAMES: Record<Level, string> = { accountPath: 'Account', changePath: 'Change', addressIndex: 'Index' };
const FOCUS_MS = 200;

/** As other wallets write it, with or without the levels that never change. */
const wholePath = /^(?:m\/44'\/144'\/)?(?<accountPath>\d+)'\/(?<changePath>\d+)\/(?<addressIndex>\d+)$/;

interface State {
  path: DerivationPath;
  isFocused: boolean;
}

export class DerivationPathInput extends Component<DerivationPathInputProps, State> {
  override state: State = { path: { accountPath: '', changePath: '', addressIndex: '' }, isFocused: false };
  private readonly fields = {
    accountPath: createRef<TextInput>(),
    changePath: createRef<TextInput>(),
    addressIndex: createRef<TextInput>(),
  };

  override componentDidMount(): void {
    if (this.props.autoFocus) setTimeout(this.focus, FOCUS_MS);
  }

  focus = (): void => this.fields.accountPath.current?.focus();

  private edit(level: Level, text: string): void {
    const typed = inLatinDigits(text).trim();
    // Digits behind another sign would make another level: "1.5" isn't 15.
    const [digits = ''] = typed.split(/\D/);
    const path = { ...this.state.path, ...(wholePath.exec(typed)?.groups ?? { [level]: digits }) };
    this.setState({ path });
    this.props.onChange?.(path);
  }

  override render() {
    return (
      <View style={[styles.container, this.state.isFocused && styles.containerFocused]}>
        {LEVELS.map(this.renderLevel)}
      </View>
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
          const { key } = event.nativeEvent;
          // The level is still as it was before this key: the one that deletes its last digit stays here.
          const isLeft = key === 'Backspace' && this.state.path[level] === '';
          const target = key === '/' ? next : isLeft && previous;
          if (!target) return;
          // Or the other level would get the key as well.
          event.preventDefault();
          this.fields[target].current?.focus();
        }}
        // At once: the next digit may follow as fast as people type.
        onSubmitEditing={next && (() => this.fields[next].current?.focus())}
        placeholder="0"
        placeholderTextColor={StyleService.value('$textSecondary')}
        returnKeyType={next ? 'next' : 'done'}
        style={styles.level}
        value={this.state.path[level]}
      />,
    ];
  };
}
