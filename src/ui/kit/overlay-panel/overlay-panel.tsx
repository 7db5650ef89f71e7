/**
 * The sheet of an overlay: an `ActionPanel` with a title and one button, which takes its overlay away when it has left the
 * screen, however it was closed.
 */
import { Component, createRef } from 'react';
import { View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppStyles, StyleService } from '#/app/theme';
import { Navigation } from '#/platform/navigation';
import { ActionPanel, type ActionPanelProps } from '#/ui/kit/action-panel/action-panel';
import { SheetHeader, type SheetHeaderProps } from '#/ui/kit/sheet-header/sheet-header';

export interface OverlayPanelProps extends Omit<ActionPanelProps, 'onLeave' | 'onSlideDown'> {
  /** Of the overlay. */
  id: ScreenId;
  title?: string;
  /** Closes the panel, unless it has an `onPress` of its own. */
  button?: SheetHeaderProps['button'];
  /** Called once: when the panel has left the screen and before its overlay goes, or when something else takes it away. */
  onClose?: () => void;
}

export class OverlayPanel extends Component<OverlayPanelProps> {
  private readonly panel = createRef<ActionPanel>();
  private after?: () => void;
  private isGone = false;

  override componentWillUnmount(): void {
    this.tellOwner();
  }

  /** What comes `after` it may open another overlay or a screen. A panel that was sent away takes nothing more. */
  close = (after?: () => void): void => {
    if (this.panel.current?.isSentAway) return;
    this.after = after;
    this.panel.current?.slideDown();
  };

  private endStay = (): void => Navigation.endStay(this.props.id);

  private tellOwner(): void {
    if (this.isGone) return;
    this.isGone = true;
    this.props.onClose?.();
  }

  private leave = (): void => {
    this.tellOwner();
    Navigator.dismissOverlay(this.props.id);
    this.after?.();
  };

  override render() {
    const { id: _id, title, button, onClose: _onClose, children, ...panel } = this.props;
    return (
      <ActionPanel {...panel} onLeave={this.endStay} onSlideDown={this.leave} ref={this.panel}>
        <View style={[AppStyles.flex1, styles.content]}>
          {title ? <SheetHeader button={button && { onPress: () => this.close(), ...button }} title={title} /> : null}
          {children}
        </View>
      </ActionPanel>
    );
  }
}

const styles = StyleService.create({
  // With the panel's own distance, all of it stands as far from the edges as on a page.
  content: { paddingHorizontal: 5 },
});
