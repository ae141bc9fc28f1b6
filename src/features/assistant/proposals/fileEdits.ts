import type { JsonObject } from '@bufbuild/protobuf';
import { isRecord } from '#base/isRecord.ts';
import { asText } from '#base/asText.ts';

export interface FileEdit {
  before: string;
  after: string;
  /** Wherever the old text stands, and not only once. */
  everywhere: boolean;
}

/** The edits of a proposal. One without an old text is left out: no device carries it out. */
export function fileEdits({ edits }: JsonObject): FileEdit[] {
  const listed: unknown[] = Array.isArray(edits) ? edits : [];
  return listed
    .filter(isRecord)
    .map((edit) => ({
      before: asText(edit.old_text),
      after: asText(edit.new_text),
      everywhere: edit.replace_all === true,
    }))
    .filter(({ before }) => before);
}
