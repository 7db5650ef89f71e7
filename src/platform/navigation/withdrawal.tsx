/**
 * Takes everything below the lock out of the page while the app is locked, so that nobody can get it by printing,
 * saving or searching the page. The components stay mounted, and come back as they were.
 */
import { type ReactNode, useInsertionEffect, useRef, useState } from 'react';
import { createPortal } from './react-dom';
import styles from './shell.module.css';

/** Contains all layers except the lock. Each layer sets its own order. */
let ground: Element | undefined;

export function keepLayersIn(element: Element): void {
  ground = element;
}

function newPlace(): HTMLElement {
  const place = document.createElement('div');
  place.className = styles.place ?? '';
  // The page listens to all clicks, and without this, screen readers would call every screen clickable.
  place.role = 'none';
  return place;
}

/**
 * Returns `true` if the layer contains a web page or a camera. They would start again, so their layer stays in the
 * page, but hidden.
 */
const isAlive = (place: Element) => place.querySelector('iframe, video') !== null;

/** Elements lose their scroll position when they leave the page. Returns the function that restores it. */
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
  /** A layer with a higher number is above the others. */
  order: number;
  children: ReactNode;
}

export function Withdrawable({ isAway, order, children }: Props) {
  const [place] = useState(newPlace);
  const restore = useRef(() => {});

  // Runs before all layout effects, so that a new control is already in the page when its own effects run.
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
