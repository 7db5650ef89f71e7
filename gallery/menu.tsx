/**
 * The menu of the gallery. It chooses a page, a theme and a width, and shows the page in a frame of that width.
 */
import { type CSSProperties, useState } from 'react';
import { ColorsTheme } from '#/app/theme/colors';

const themes = Object.keys(ColorsTheme);
const widths = ['360', '390', '430'];

export function Menu({ pages }: { pages: string[] }) {
  const [choice, setChoice] = useState(() => ({
    page: 'button',
    theme: 'light',
    width: '390',
    ...Object.fromEntries(new URLSearchParams(location.search)),
  }));

  const choose = (part: Partial<typeof choice>) => {
    const next = { ...choice, ...part };
    history.replaceState(null, '', `?${new URLSearchParams(next)}`);
    setChoice(next);
  };
  const group = (name: keyof typeof choice, values: string[]) => (
    <fieldset style={styles.group}>
      <legend>{name}</legend>
      {values.map((value) => (
        <label key={value} style={styles.choice}>
          <input checked={choice[name] === value} name={name} onChange={() => choose({ [name]: value })} type="radio" />
          {value}
        </label>
      ))}
    </fieldset>
  );

  const { page, theme, width } = choice;
  return (
    <main style={styles.desk}>
      <nav>
        {group('theme', themes)}
        {group('width', widths)}
        {group('page', pages)}
      </nav>
      <iframe
        // A page measures its width only once, so each width needs a new frame.
        key={width}
        src={`?${new URLSearchParams({ page, theme })}`}
        style={{ ...styles.phone, width: Number(width) }}
        title={page}
      />
    </main>
  );
}

const styles = {
  desk: { display: 'flex', gap: 24, padding: 24, font: '14px system-ui', background: '#dde1ea', minHeight: '100vh' },
  group: { border: 0, margin: '0 0 16px', padding: 0 },
  choice: { display: 'block', padding: 2 },
  phone: { position: 'sticky', top: 24, height: 844, border: 0, borderRadius: 24, flexShrink: 0 },
} satisfies Record<string, CSSProperties>;
