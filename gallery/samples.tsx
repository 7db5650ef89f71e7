/**
 * Sample pictures and names, for gallery pages that look like real screens.
 */
import { Avatar, type AvatarProps, Badge } from '#/ui/kit';

/** A coloured picture with a letter, like the picture of an issuer or a person. */
export function Picture({ letter, color, ...avatar }: AvatarProps & { letter: string; color: string }) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><path fill="${color}" d="M0 0h40v40H0z"/><text x="20" y="27" fill="#fff" font-family="sans-serif" font-size="19" font-weight="700" text-anchor="middle">${letter}</text></svg>`;
  return <Avatar source={{ uri: `data:image/svg+xml;utf8,${svg}` }} {...avatar} />;
}

export const poolBadge = <Badge label="LP" type="planned" />;

export const address = 'rNWbXHgqT4iY7cPvoLzk5mEdfJ9uQ2aRsB';
