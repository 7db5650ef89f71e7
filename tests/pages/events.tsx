/**
 * Runs beside the app. `window.events` shows the details of any event, as the owner of any account sees them.
 */
import { ComponentTypes } from '#/app/navigation/opening';
import { LedgerObjectFactory, TransactionFactory } from '#/ledger/model/factory';
import type { Example } from '#/ledger/model/testing';
import { Navigation } from '#/platform/navigation';
import { TransactionDetailsView } from '#/screens/events/details/transaction-details-view';
import type { Account } from '#/storage/models/account';
import { inside } from './inside';

const id = 'app.Anybody';

/**
 * Examples whose entry gives no ledger object are shown as transactions instead. The account has
 * only an address and `isValid`; its other fields are undefined here.
 */
function Details({ example, address }: { example: Example; address: string }) {
  const item = LedgerObjectFactory.fromLedger(example.entry) ?? TransactionFactory.fromLedger(example);
  const account = { address, isValid: () => true } as Account;
  // `updateProps` gives new props to a mounted `Details`. A different key makes React discard the
  // old view and its state, so nothing of the previous event is left.
  const key = `${example.name} ${address}`;
  return <TransactionDetailsView account={account} componentType={ComponentTypes.Modal} item={item} key={key} />;
}

const nextFrame = () => new Promise(requestAnimationFrame);
const page = () => document.querySelector('[data-testid="transaction-details-view"]');

export const events = {
  /** Shows an event in place of the one before, and returns its texts in order. */
  async show(example: Example, address: string): Promise<string[]> {
    const passProps = { example, address };
    // Both branches use the same id, so an open view gets new props and no second modal is stacked
    // on it.
    if (page()) Navigation.updateProps(id, passProps);
    else {
      Navigation.registerComponent(id, () => Details);
      await Navigation.showModal({ stack: { id, children: [{ component: { name: id, id, passProps } }] } });
    }
    // The first callback comes before its frame is painted, the second after it.
    await nextFrame();
    await nextFrame();
    // Without a details view, this reads the texts of the whole document.
    const lines = document.createTreeWalker(page() ?? document, NodeFilter.SHOW_TEXT);
    const texts: string[] = [];
    while (lines.nextNode()) texts.push(lines.currentNode.textContent ?? '');
    return texts;
  },
};

Object.assign(window, { events, inside });
