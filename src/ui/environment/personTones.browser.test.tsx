/*
 * Renders two lists of names inside one provider and compares the resulting CSS classes as plain
 * text. Tones reach the lists through context, and the `own` names of a list are added without
 * changing those already given.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { personToneClass } from '#ui/palette/personTones.ts';
import '#ui/styles/styles.css';
import { PersonToneProvider } from './PersonToneProvider.tsx';
import { useToneClass } from './personTones.ts';

test('gives people who are shown together distinct colours, and keeps these colours in nested views', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  function Names({ own, shown }: { own?: string[]; shown: string[] }) {
    const toneClass = useToneClass(own);
    return shown.map(toneClass).join(' ');
  }
  // Without a provider, "a" and "u" have the same colour.
  const place = renderElement(
    <PersonToneProvider names={['a', ' u ']}>
      <Names shown={['a', 'u', 'stranger']} /> <Names own={['z', 'u']} shown={['u', 'z']} />
    </PersonToneProvider>,
  );
  // Each class is a single word and a space separates the two lists, so the text splits into five.
  const [a, u, stranger, sameU, z] = place.textContent.split(' ');
  expect(a).toBe(personToneClass('a'));
  expect(u).not.toBe(a);
  expect(sameU).toBe(u);
  expect([a, u]).not.toContain(z);
  expect(stranger).toBe(personToneClass('stranger'));
});
