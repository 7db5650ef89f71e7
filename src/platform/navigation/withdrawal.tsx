/**
 * While the app is locked, what lies beneath the lock isn't in the page: nobody gets it by printing, saving or searching
 * the page. It lives on meanwhile, and comes back as it was.
 */
import { type ReactNode, useInsertionEffect, useRef, useState } from 'react';
import { createPortal } from './react-dom';
import styles from './shell.module.css';

/** Holds all layers but the lock. They tell their order themselves. */
let ground: Element | undefined;

export function keepLayersIn(element: Element): void {
  ground = element;
}

function newPlace(): HTMLElement {
  const place = document.createElement('div');
  place.className = styles.place ?? '';
  // All clicks are heard here, and screen readers would call each screen clickable.
  place.role = 'none';
  return place;
}

/** Pages and cameras would begin anew. Their layer stays, unseen. */
const isAlive = (place: Element) => place.querySelector('iframe, video') !== null;

/** Whatever leaves the page forgets how far it was scrolled. Answers what scrolls it there again. */
function keepScrolling(place: Element): () => void {
  const scrolled = [...place.querySelectorAll('*')]
    .filter(({ scrollTop, scrollLeft }) => scrollTop !== 0 || scrollLeft !== 0)
    .map((element) => ({ element, scrollTop: element.scrollTop, scrollLeft: element.scrollLeft }));
  return () => {
    for (const { element, ...position } of scrolled) Object.assign(element, position);
  };
}

interface Props {
  isAway: boolean;
  /** The higher one lies above. */
  order: number;
  children: ReactNode;
}

export function Withdrawable({ isAway, order, children }: Props) {
  const [place] = useState(newPlace);
  const restore = useRef(() => {});

  // Comes before all layout effects: a control that has just been drawn finds itself in the page.
  useInsertionEffect(() => {
    place.style.visibility = isAway ? 'hidden' : '';
    if (!isAway && !place.isConnected) {
      ground?.append(place);
      restore.current();
    } else if (isAway && !isAlive(place)) {
      restore.current = keepScrolling(place);
      place.remove();
    }
  }, [isAway, place]);
  useInsertionEffect(() => () => place.remove(), [place]);
  useInsertionEffect(() => {
    place.style.setProperty('--order', String(order));
  }, [order, place]);

  return createPortal(children, place);
}
