/**
 * The pictures of the sandbox's own accounts. All others are drawn from their address.
 */
import swap from '#/platform/pictures/arrow-left-right.svg?raw';
import question from '#/platform/pictures/circle-question-mark.svg?raw';
import coins from '#/platform/pictures/coins.svg?raw';
import flask from '#/platform/pictures/flask-conical.svg?raw';
import thumb from '#/platform/pictures/thumbs-up.svg?raw';
import wallet from '#/platform/pictures/wallet.svg?raw';
import { accounts } from '../../fixtures/accounts';

/**
 * Without fill="none", SVG would fill these open lines with black.
 */
const white = 'fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"';
/**
 * The ground must come first in each picture, because SVG paints later shapes over earlier ones.
 * It fills the square of 100 by 100 units that `svg` in pictures.ts sets up; all coordinates here
 * refer to that square.
 */
const ground = (color: string) => `<rect width="100" height="100" fill="${color}"/>`;

/** Draws a head and shoulders. */
const person = (backdrop: string, skin: string, shirt: string, hair: string) =>
  `${ground(backdrop)}<path d="M14 100a36 32 0 0 1 72 0z" fill="${shirt}"/>` +
  `<rect x="42" y="54" width="16" height="20" rx="8" fill="${skin}"/><circle cx="50" cy="44" r="19" fill="${skin}"/>${hair}`;

/**
 * The face has a radius of 40 around the centre, so 10 units of the rim's colour remain at each
 * side. The sign is painted last, on top of the face.
 */
const coin = (rim: string, face: string, sign: string) =>
  `${ground(rim)}<circle cx="50" cy="50" r="40" fill="${face}"/>${sign}`;

/**
 * The roof spans 22 to 78 and is closed by "z". Four columns follow, then a base line of the same
 * width as the roof.
 */
const bank = `${ground('#17456b')}<path ${white} d="M22 42 50 24l28 18zM30 50v20M43 50v20M57 50v20M70 50v20M22 78h56"/>`;

/**
 * The discs are stacked from the bottom up, at heights 70, 57 and 44, so that each covers part of
 * the one below. The two lines at 24 and 76 join their edges, which lie 26 units from the centre.
 */
const mint =
  `${ground('#7a5a12')}<ellipse cx="50" cy="70" rx="26" ry="10" fill="#d9a11e"/>` +
  '<ellipse cx="50" cy="57" rx="26" ry="10" fill="#eebd45"/><ellipse cx="50" cy="44" rx="26" ry="10" fill="#ffe08a"/>' +
  '<path d="M24 44v26M76 44v26" stroke="#d9a11e" stroke-width="2"/>';

const shop = `${ground('#a8452c')}<path ${white} d="M26 40h42v20a15 15 0 0 1-15 15H41a15 15 0 0 1-15-15zM68 45h5a8 8 0 0 1 0 17h-6M38 30v-6M50 30v-6"/>`;

const exchange = `${ground('#3c4a9e')}<path ${white} d="M26 40h46L60 28M74 60H28l12 12"/>`;
/**
 * The line climbs to the point 78, 32. The second stroke has its corner there too, which makes the
 * arrowhead; move both together.
 */
const maker = `${ground('#2c6e63')}<path ${white} d="M24 70 42 50l12 12 24-30M62 32h16v16"/>`;

const bakery = `${ground('#b5722e')}<path ${white} d="M30 76V54a13 13 0 0 1 4-25h32a13 13 0 0 1 4 25v22zM44 42v10M56 42v10"/>`;
const studio = `${ground('#4b4f63')}<path ${white} d="M22 36h14l6-9h16l6 9h14v38H22z"/><circle ${white} cx="50" cy="54" r="11"/>`;

/**
 * The lower edge goes back in four steps of 9 units, which add up to the width of 36, so the
 * outline closes straight.
 */
const bill = `${ground('#7b4eb8')}<path ${white} d="M32 22h36v56l-9-6-9 6-9-6-9 6zM43 38h14M43 52h14"/>`;
/**
 * Dashes of length 0 with round caps become dots, 10 units apart: 20 of them around the 200 units
 * of the edge. The white square is painted over their inner halves, which leaves the toothed rim.
 */
const stamp =
  `${ground('#b3465b')}<path fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-dasharray="0 10" d="M25 25h50v50H25z"/>` +
  '<path d="M25 25h50v50H25z" fill="#fff"/><path d="M32 68l12-18 9 11 6-7 9 14z" fill="#b3465b"/><circle cx="60" cy="40" r="5" fill="#b3465b"/>';

/** Draws an icon of the app on a coloured ground. */
const icon = (color: string, svg: string) =>
  ground(color) +
  svg.replace('width="24" height="24"', 'x="24" y="24" width="52" height="52"').replace('currentColor', '#fff');

/**
 * `person` paints the hair last, over a head that reaches from 31 to 69 across. This arc runs from
 * 29 to 71, so it covers the top of the head with a small margin.
 */
const aliceHair = '<path d="M29 62V42a21 21 0 0 1 42 0v20q-8-4-8-22-14-1-20-9-3 24-14 31z" fill="#5a2d1a"/>';
const mayaHair = '<path d="M28 74V44a22 22 0 0 1 44 0v30q-8-6-6-30-9-2-16-10-7 8-16 10 2 24-6 30z" fill="#1f1a17"/>';
const tomasHair = '<path d="M31 40a19 19 0 0 1 38 0q-8-6-19-6t-19 6zM40 52q10-5 20 0l-2 4q-8-3-16 0z" fill="#b9bcc4"/>';
const bobHair = '<path d="M30 42a20 20 0 0 1 40 0q-6-8-20-8t-20 8z" fill="#23242c"/>';

/**
 * These values are only the content of a picture; drawAvatar looks them up by address and adds the
 * svg element around them.
 */
export const portraits: Record<string, string> = {
  [accounts.bank.address]: bank,
  [accounts.mint.address]: mint,
  [accounts.shop.address]: shop,
  [accounts.exchange.address]: exchange,
  [accounts.maker.address]: maker,
  [accounts.alice.address]: person('#f6d7c3', '#f2b48f', '#c2456b', aliceHair),
  [accounts.bob.address]: person('#cfe3f2', '#b97a54', '#2f6fae', bobHair),
  [accounts.maya.address]: person('#fbe3b0', '#8a5a3c', '#2d8a80', mayaHair),
  [accounts.tomas.address]: person('#d9e8d2', '#eebd9a', '#6b5b95', tomasHair),
  [accounts.bakery.address]: bakery,
  [accounts.studio.address]: studio,
};

/** Pictures that replace the letter or text of a tile. */
export const signs: Record<string, string> = {
  [accounts.shop.name]: shop,
  [accounts.bank.name]: bank,
  'Split the bill': bill,
  Stamps: stamp,
  Workbench: icon('#d0653b', flask),
  'Activate your account': icon('#2d9a68', wallet),
  Tokens: icon('#c4861a', coins),
  Swap: icon('#3767ce', swap),
  Donation: icon('#b3465b', thumb),
  Support: icon('#3767ce', question),
  G: coin('#c98f12', '#f4c443', '<path d="M30 62h40l-7-22H37z" fill="#fff3c4"/>'),
  S: coin('#8a93a6', '#c9d0dc', '<path d="M30 62h40l-7-22H37z" fill="#fff"/>'),
};
