import { type SummarizeTemplate, TemplateOrigin } from '#schema/agent/summary/v1/document_pb.ts';

/** Members that don't count as content. A speaker's id does, because the page shows the speaker's name for it. */
const isNoContent = (member: string): boolean =>
  member !== 'speakerId' && /^(\$typeName|id|sources?|columns)$|Ids?$/.test(member);

/** Whether a part of a section contains text, a date or a number. */
function hasContent(part: unknown): boolean {
  if (typeof part === 'string') return part.trim() !== '';
  if (typeof part === 'bigint') return part !== 0n;
  if (typeof part !== 'object' || part === null) return false;
  // The keys of a table row are the ids of columns, and not names of members.
  const isMessage = '$typeName' in part;
  return Object.entries(part).some(
    ([name, value]) => !(isMessage && isNoContent(name)) && hasContent(value),
  );
}

/** Whether somebody has removed everything from a section except its title. */
export const isEmptied = ({ origin, template }: SummarizeTemplate): boolean =>
  origin === TemplateOrigin.USER_EDITED && !hasContent(template.value);
