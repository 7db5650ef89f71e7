/**
 * An account's secret as eight rows of digits: typed row by row, or shown one row at a time to be written down. It keeps
 * no typed row, and leaves it to the owner to check one.
 */
import { Component, createRef } from 'react';
import { View } from 'react-native';
import { CoreRepository } from '#/storage/repositories';
import { SecurePinInput } from '#/ui/kit';
import { SecretNumberRow } from './secret-number-row';
import { styles } from './styles';

interface SecretNumberInputProps {
  /** What a screen reader says that it asks for. */
  question?: string;
  /** Shows the secret in place of taking one. */
  readonly?: boolean;
  /** The rows to show. */
  secretNumbers?: readonly string[];
  /** The row to show, from 0 to 7. */
  currentRow?: number;
  /** False: rows to show have five digits, without the one that checks them. */
  checksum?: boolean;
  /** Gets each row of six digits and answers whether it is accepted. The digits stay in sight until `clearPin`. */
  validateRow?: (row: string) => boolean;
  /** Whoever types fast begins the next row before an accepted one is cleared: with this digit. */
  onNextRow?: (digit: string) => void;
}

const rows = 8;

export class SecretNumberInput extends Component<SecretNumberInputProps> {
  private readonly keypad = createRef<SecurePinInput>();
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;
  /** What is typed over a row that its owner has yet to store would be taken for the next one. */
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
            // One and the same row shows the digits of all: with the boxes that it read, a screen reader would lose its place.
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
