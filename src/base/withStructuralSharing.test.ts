/*
 * Checks that `withStructuralSharing` hands back the known objects where nothing has changed and
 * new ones where something has.
 */
import { expect, test } from 'vitest';
import { withStructuralSharing } from './withStructuralSharing.ts';

test('keeps equal parts and replaces only what differs', () => {
  const known = { lines: [{ text: 'One' }, { text: 'Two' }], summary: { blocks: [] } };
  expect(withStructuralSharing(known, structuredClone(known))).toBe(known);

  const next = { lines: [{ text: 'One' }, { text: 'Too' }, { text: 'Three' }], summary: {} };
  const kept = withStructuralSharing(known, next);
  expect(kept).toEqual(next);
  expect(kept.lines[0]).toBe(known.lines[0]);
  expect(kept.lines[1]).not.toBe(known.lines[1]);
  expect(withStructuralSharing(next, known)).toEqual(known);

  // A typed array is neither a list nor a plain object, so the new one is taken as it is.
  const bytes = { sound: new Uint8Array([1, 2]) };
  expect(withStructuralSharing({ sound: new Uint8Array([1, 3]) }, bytes).sound).toBe(bytes.sound);
});
