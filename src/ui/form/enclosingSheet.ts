import { createContext } from 'react';

interface EnclosingSheet {
  /**
   * Runs a save, and treats the text of `form` as saved if it was successful. Without `form`, this applies to all text
   * in the sheet.
   */
  submit: (save: () => Promise<boolean>, form?: HTMLFormElement) => Promise<unknown>;
  /** Called with 1 when a form has unsaved changes, and with -1 when it no longer has any. */
  countChangedForms: (more: 1 | -1) => void;
}

/** What a form needs from the `EditorSheet` around it. Without a sheet, `submit` only runs the save. */
export const EnclosingSheet = createContext<EnclosingSheet>({
  submit: (save) => save(),
  countChangedForms() {},
});
