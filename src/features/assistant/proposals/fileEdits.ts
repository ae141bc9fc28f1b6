import type { JsonObject } from '@bufbuild/protobuf';
import { asText } from '#base/asText.ts';
import { isRecord } from '#base/isRecord.ts';

export interface FileEdit {
  before: string;
  after: string;
  /** Set when all occurrences of the old text are replaced. */
  everywhere: boolean;
}

/** Returns the edits of a proposal. An edit without an old text is left out, because no device executes it. */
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
