/**
 * The sheet of an overlay: an `ActionPanel` with a title and one button. When it has left the screen, for any reason,
 * it also closes the overlay.
 */
import { Component, createRef } from 'react';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { Navigation } from '#/platform/navigation';
import { ActionPanel, type ActionPanelProps } from '#/ui/kit/action-panel/action-panel';
import { SheetHeader, type SheetHeaderProps } from '#/ui/kit/sheet-header/sheet-header';

export interface OverlayPanelProps extends Omit<ActionPanelProps, 'onLeave' | 'onSlideDown'> {
  /** The id of the overlay. */
  id: ScreenId;
  title?: string;
  /** Closes the panel, unless it has its own `onPress`. */
  button?: SheetHeaderProps['button'];
  /**
   * Called once: after the panel has left the screen and before the overlay closes, or when something else removes the
   * panel.
   */
  onClose?: () => void;
}

export class OverlayPanel extends Component<OverlayPanelProps> {
  private readonly panel = createRef<ActionPanel>();
  private after?: () => void;
  private isGone = false;

  override componentWillUnmount(): void {
    this.tellOwner();
  }

  /**
   * Closes the panel. `after` is called when it has gone, and may open another overlay or a screen. Does nothing if the
   * panel is already closing.
   */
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
        {title ? <SheetHeader button={button && { onPress: () => this.close(), ...button }} title={title} /> : null}
        {children}
      </ActionPanel>
    );
  }
}
