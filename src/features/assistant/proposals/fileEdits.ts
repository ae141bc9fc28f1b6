import type { JsonObject } from '@bufbuild/protobuf';
import { isRecord } from '#base/isRecord.ts';
import { textOf } from '#base/textOf.ts';

export interface FileEdit {
  before: string;
  after: string;
  /** Wherever the old text stands, and not only once. */
  everywhere: boolean;
}

/** The edits of a proposal. One without an old text is left out: no device carries it out. */
export const fileEdits = ({ edits }: JsonObject): FileEdit[] =>
  (Array.isArray(edits) ? edits : []).filter(isRecord).flatMap((edit) => {
    const before = textOf(edit.old_text);
    return before
      ? [{ before, after: textOf(edit.new_text), everywhere: edit.replace_all === true }]
      : [];
  });
