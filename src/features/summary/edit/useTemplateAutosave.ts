/*
 * Joins a section's saver to the shared autosave hook, giving both the saver and the draft place
 * the same section options.
 */
import { createTemplateSaver, summaryPlace, type TemplateSaverOptions } from './templateSaver.ts';
import { type AutosaveController, useAutosave } from '#ui/saving/useAutosave.ts';

interface TemplateAutosaveOptions extends TemplateSaverOptions {
  readValue: () => string;
  delay?: number;
}

/** Saves a section of a summary while it is written. */
export const useTemplateAutosave = ({
  readValue,
  delay,
  ...section
}: TemplateAutosaveOptions): AutosaveController =>
  useAutosave({
    // A function, so this render itself creates no saver.
    createSave: () => createTemplateSaver(section),
    readValue,
    place: summaryPlace(section),
    delay,
  });
