/** Metadata is searched only in this number of characters at the beginning and at the end of a quote. */
const longestHeader = 2000;

const titleLabel = '(?:标题|title)';
const typeLabel = '(?:类型|type)';
const changeLabel = '(?:更新时间|创建时间|updated_at|created_at)';
const eventLabel = '(?:创建时间|更新时间|发生时间|created_at|updated_at|occurred_at)';
const fieldLabel =
  '(?:标题|title|类型|type|时间|time|日期|date|创建时间|发生时间|更新时间|状态|created_at|occurred_at|updated_at|status)';

const ignoringCase = (pattern: string) => new RegExp(pattern, 'i');

/** "title: Weekly sync type: note time: 2025-03-01 10:00", followed by the quoted words. */
const oneLineHeader = ignoringCase(
  `^\\s*${titleLabel}\\s*[:：]\\s*(.+?)\\s+${typeLabel}\\s*[:：]\\s*\\S+?\\s*` +
    `(?:时间|日期|time|date)\\s*[:：]\\s*\\d{4}-\\d\\d-\\d\\d(?:[ T]\\d\\d:\\d\\d(?::\\d\\d)?\\S*)?\\s*`,
);

/** "status: done", as a line at the beginning. */
const headerLine = ignoringCase(`^(${fieldLabel})\\s*[:：]\\s*(\\S.*)$`);
const titleLine = ignoringCase(`^${titleLabel}\\s*[:：]\\s*(\\S.*)$`);

/** "title:Sync type:MOMENT_TYPE_NOTE created_at:2025-03-01 type:SOURCE_TYPE_NOTE", after the quoted words. */
const oneLineTrailer = ignoringCase(
  `${titleLabel}[:：]\\s*(.+?)\\s+${typeLabel}[:：]\\s*(MOMENT_TYPE_\\w+)` +
    `((?:\\s*${changeLabel}[:：]\\s*\\S+)*(?:\\s*${typeLabel}[:：]\\s*SOURCE_TYPE_\\w+)?\\s*)$`,
);
const beforeTrailerField = new RegExp(`\\s+(?=(?:${changeLabel}|${typeLabel})[:：])`, 'gi');
const momentTypeLine = ignoringCase(`^${typeLabel}[:：]MOMENT_TYPE_\\w+\\s*$`);
const trailerLine = ignoringCase(`^(?:${changeLabel}|${typeLabel})[:：]\\s*\\S`);

/** "type: SOURCE_TYPE_NOTE created_at: 2025-03-01T10:00:00Z", after the quoted words. */
const sourceTrailer = ignoringCase(
  `\\s+${typeLabel}[:：]\\s*SOURCE_TYPE_\\w+` +
    `(?:\\s+${eventLabel}[:：]\\s*\\d{4}-\\d\\d-\\d\\dT\\S+)*` +
    `(?:\\s+(?:状态|status)[:：]\\s*MOMENT_STATUS_\\w+)?$`,
);
const bodyLabel = /^(?:正文|body)\s*[:：]\s*/i;

/** Replaces the end of a text if the pattern matches there. */
function replaceAtEnd(text: string, pattern: RegExp, by: (found: string[]) => string): string {
  const start = Math.max(0, text.length - longestHeader);
  const end = text.slice(start);
  const found = pattern.exec(end);
  return found ? text.slice(0, start) + end.slice(0, found.index) + by(found) : text;
}

/** Puts the fields of a trailer that was stored as a single line on separate lines. */
const withTrailerLines = (quote: string): string =>
  replaceAtEnd(
    quote,
    oneLineTrailer,
    ([, title, type, fields]) =>
      `\n标题：${title}\n类型：${type}${fields!.replaceAll(beforeTrailerField, '\n')}`,
  );

/** Removes the metadata at the beginning of the lines. Returns the title, if there is one. */
function takeHeader(lines: string[]): string | undefined {
  const isHeader = (line: string) => !line.trim() || headerLine.test(line.trim());
  const end = lines.findIndex((line) => !isHeader(line));
  const header = lines.splice(0, end < 0 ? lines.length : end);
  return header.map((line) => titleLine.exec(line.trim())?.[1]).findLast(Boolean);
}

/** Removes a Markdown heading at the beginning of the lines, and returns its text. */
function takeHeading(lines: string[]): string | undefined {
  const heading = /^#{1,3}\s+(\S.*)$/.exec(lines[0]?.trim() ?? '')?.[1];
  if (heading) lines.shift();
  return heading;
}

/** Removes the metadata at the end of the lines, if it begins with a title and a type. Returns the title. */
function takeTrailer(lines: string[]): string | undefined {
  while (lines.at(-1)?.trim() === '') lines.pop();
  const start = lines.findLastIndex((line) => !trailerLine.test(line.trim()));
  const title = titleLine.exec(lines[start]?.trim() ?? '')?.[1];
  const hasType = momentTypeLine.test(lines[start + 1]?.replaceAll(/\s/g, '') ?? '');
  if (!title || !hasType) return undefined;
  lines.splice(start);
  return title;
}

/**
 * Splits a stored quote into its title and body. Older quotes contain metadata before or after the quoted words, in
 * several formats, which is removed.
 */
export function parseQuoteHeader(quote: string): { title: string; body: string } {
  const found = oneLineHeader.exec(quote.slice(0, longestHeader));
  if (found && !/[\r\n]/.test(found[0]))
    return { title: found[1]!.trim(), body: quote.slice(found[0].length) };

  const lines = withTrailerLines(quote.trim()).split(/\r?\n/);
  const title = takeHeader(lines) ?? takeHeading(lines);
  const trailerTitle = takeTrailer(lines);
  const body = replaceAtEnd(lines.join('\n').trim(), sourceTrailer, () => '').trim();
  return { title: title ?? trailerTitle ?? '', body: body.replace(bodyLabel, '') };
}
