/** Text of a field, and its selection. `start` equals `end` if only the caret is there. */
export interface FieldState {
  value: string;
  start: number;
  end: number;
}

/** The new text of a field, and the new position of its caret. */
export interface FieldChange {
  value: string;
  caret: number;
}
