/**
 * An account's secret as eight rows of digits. People type it row by row, or see one row at a time and write it down.
 * The caller checks and stores the typed rows.
 */
import { Component, createRef } from 'react';
import { View } from 'react-native';
import { CoreRepository } from '#/storage/repositories';
import { SecurePinInput } from '#/ui/kit';
import { SecretNumberRow } from './secret-number-row';
import { styles } from './styles';

interface SecretNumberInputProps {
  /** What screen readers say about the input. */
  question?: string;
  /** Shows the secret. If it isn't set, people type the secret. */
  readonly?: boolean;
  /** The rows to show. */
  secretNumbers?: readonly string[];
  /** The row to show, from 0 to 7. */
  currentRow?: number;
  /** `false` if the rows to show have only five digits, without the check digit. */
  checksum?: boolean;
  /**
   * Called with each row of six digits. Returns `true` if the row is right. Its digits stay visible until `clearPin`.
   */
  validateRow?: (row: string) => boolean;
  /** Called with the first digit of the next row if people type it before the right row is cleared. */
  onNextRow?: (digit: string) => void;
}

const rows = 8;

export class SecretNumberInput extends Component<SecretNumberInputProps> {
  private readonly keypad = createRef<SecurePinInput>();
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;
  /**
   * `true` from a right row until `clearPin`. A row that is typed meanwhile is ignored, because it would be stored as
   * the next one.
   */
  private isAccepted = false;

  clearPin = (begun?: string): void => {
    this.isAccepted = false;
    this.keypad.current?.clearInput(begun);
  };

  private takeRow = (row: string): void => {
    if (!this.isAccepted) this.isAccepted = this.props.validateRow?.(row) ?? false;
  };

  override render() {
    const { readonly, secretNumbers = [], currentRow = 0, checksum = true } = this.props;
    if (!readonly) {
      return (
        <SecurePinInput
          accessibilityLabel={this.props.question}
          enableHapticFeedback={this.hapticFeedback}
          length={6}
          onExtraDigit={(digit) => this.isAccepted && this.props.onNextRow?.(digit)}
          onInputFinish={this.takeRow}
          pinPadStyle={styles.keypad}
          ref={this.keypad}
          supportBiometric={false}
          virtualKeyboard
        />
      );
    }
    return (
      <View style={styles.list}>
        {Array.from({ length: rows }, (_, row) => (
          <SecretNumberRow
            columnsNumber={checksum ? 6 : 5}
            // The row with the digits always has the same key. Otherwise, screen readers would lose their place at each
            // new row.
            key={row === currentRow ? 'shown' : row}
            numbers={secretNumbers[row]}
            rowActive={row === currentRow}
            rowNumber={row}
          />
        ))}
      </View>
    );
  }
}
