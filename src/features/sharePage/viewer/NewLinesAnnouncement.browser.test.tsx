/*
 * Checks that a change of the transcript announces added lines but neither the first ones nor
 * corrected ones.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { NewLinesAnnouncement } from './NewLinesAnnouncement.tsx';

/**
 * IDs follow the position, so "Good morning!" keeps the ID 0 of "Good morning." and counts as a
 * correction, while "Water is rising." gets the new ID 1.
 */
const show = (...lines: string[]) => {
  const segments = lines.map((text, index) => ({ segment_id: `${index}`, text }));
  renderElement(<NewLinesAnnouncement transcript={{ segments } as EditableTranscript} />);
};

test('reads only the lines aloud that have been added to a live transcript', async () => {
  const announced = page.getByRole('status');
  show('Good morning.');
  await expect.element(announced).toHaveTextContent(/^$/);
  show('Good morning!', 'Water is rising.');
  await expect.element(announced).toHaveTextContent(/^Water is rising\.$/);
});
