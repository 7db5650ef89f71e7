/**
 * The tokens that the home screen and the bare list show.
 */
const svg =
  '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><path fill="teal" d="M0 0h40v40H0z"/></svg>';

export const picture = `data:image/svg+xml,${encodeURIComponent(svg)}`;

export const tokens = Array.from({ length: 500 }, (_, index) => ({
  issuer: `rIssuer${index}`.padEnd(34, 'x'),
  name: `Token ${index}`,
  issuerName: 'Issuer',
  balance: `${index}.5`,
}));
