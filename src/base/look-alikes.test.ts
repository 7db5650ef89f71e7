/*
 * Checks which names pass for another one, and which look like an address. Both tables pair near
 * misses with real matches, so a wider rule fails as well as a narrower one.
 */
import { expect, test } from 'vitest';
import { looksLike, looksLikeAddress } from './look-alikes';

test.each([
  ['Zoe Dad', 'Ζoe Daԁ', true],
  ['Gus Wolf', 'ɡυѕ ωοlƒ', true],
  ['Quinn', 'ԛυіпп', true],
  ['Wendy', 'VVendy', true],
  ['Bob 10', 'BOB lO', true],
  ['Sue Linda', '5ue Lincla', true],
  ['Uncle Clara', 'UNCLE clara', true],
  ['Alida', 'Alicia', false],
  // The small forms of these Greek letters look like v and u.
  ['ANNA YU', 'ΑΝΝΑ ΥU', true],
  ['Vivi', 'νινι', true],
  ['Anna', 'Aννa', false],
  ['Mum', 'Murn', true],
  ['Carol Eve', 'Ϲarσl Ɇvҽ', true],
  ['علی', 'علي', true],
  ['ニコ', '二コ', true],
  ['Ирина', 'Irina', false],
  ['Νίκος', 'Nikos', false],
])('a reader takes %s for %s: %s', (name, other, expected) => expect(looksLike(other, name)).toBe(expected));

// More than two joints in one word make an address: "rippleDave99" has two, at "D" and "9". A
// shortened one needs a single joint, which "rMB...uCW" has and "Rock...Star" lacks.
test.each([
  ['rMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW', true],
  ['RMBPiX9d2JDyHxrsg8aYo7BzGgSAhF3uCW', true],
  ['rMBPi X9d2J DyHxr sg8aY', true],
  ['rМВРіХ9', true],
  ['Mum, rMB…uCW', true],
  ['rMB...uCW', true],
  ['To rMBP…', true],
  ['X7AcgcsBL6XDcUb289X4mJ8djcdyKaB5hJDWMArnXr61cqZ', true],
  ['rocky1985', false],
  ['rippleDave99', false],
  ['Rock...Star', false],
  ['Restaurant Zum Goldenen Hirschen 24', false],
  ['Роза Рабинович', false],
])('the name %s looks like an address: %s', (name, expected) => expect(looksLikeAddress(name)).toBe(expected));
