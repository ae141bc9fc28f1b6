/** A stored quote without its metadata and Markdown. */
export interface CleanQuote {
  title: string;
  text: string;
}

/** Metadata is searched only in this number of characters at the beginning and at the end of a quote. */
const longestHeader = 2000;

const titleLabel = '(?:标题|title)';
const typeLabel = '(?:类型|type)';
const changeLabel = '(?:更新时间|创建时间|updated_at|created_at)';
const eventLabel = '(?:创建时间|更新时间|发生时间|created_at|updated_at|occurred_at)';
const fieldLabel =
  '(?:标题|title|类型|type|时间|time|日期|date|创建时间|发生时间|更新时间|状态|created_at|occurred_at|updated_at|status)';

const ignoringCase = (pattern: string) => new RegExp(pattern, 'i');

const oneLineHeader = ignoringCase(
  `^\\s*${titleLabel}\\s*[:：]\\s*(.+?)\\s+${typeLabel}\\s*[:：]\\s*\\S+?\\s*` +
    `(?:时间|日期|time|date)\\s*[:：]\\s*\\d{4}-\\d\\d-\\d\\d(?:[ T]\\d\\d:\\d\\d(?::\\d\\d)?\\S*)?\\s*`,
);
const tailOnOneLine = ignoringCase(
  `${titleLabel}[:：]\\s*(.+?)\\s+${typeLabel}[:：]\\s*(MOMENT_TYPE_\\w+)` +
    `((?:\\s*${changeLabel}[:：]\\s*\\S+)*(?:\\s*${typeLabel}[:：]\\s*SOURCE_TYPE_\\w+)?\\s*)$`,
);
const headerLine = ignoringCase(`^(${fieldLabel})\\s*[:：]\\s*(\\S.*)$`);
const titleLine = ignoringCase(`^${titleLabel}\\s*[:：]\\s*(\\S.*)$`);
const momentTypeLine = ignoringCase(`^${typeLabel}[:：]MOMENT_TYPE_\\w+\\s*$`);
const trailingLine = ignoringCase(`^(?:${changeLabel}|${typeLabel})[:：]\\s*\\S`);
const sourceTail = ignoringCase(
  `\\s+${typeLabel}[:：]\\s*SOURCE_TYPE_\\w+` +
    `(?:\\s+${eventLabel}[:：]\\s*\\d{4}-\\d\\d-\\d\\dT\\S+)*` +
    `(?:\\s+(?:状态|status)[:：]\\s*MOMENT_STATUS_\\w+)?$`,
);
const bodyLabel = /^(?:正文|body)\s*[:：]\s*/i;

/** Replaces the end of a text if the pattern matches there. */
function replaceAtEnd(text: string, pattern: RegExp, by: string | ((found: string[]) => string)) {
  const start = Math.max(0, text.length - longestHeader);
  const end = text.slice(start);
  const found = pattern.exec(end);
  if (!found) return text;
  const instead = typeof by === 'string' ? by : by(found);
  return text.slice(0, start) + end.slice(0, found.index) + instead;
}

const beforeField = new RegExp(`\\s+(?=(?:${changeLabel}|${typeLabel})[:：])`, 'gi');

/** Splits a stored quote into its title and body, and removes the lines with metadata. */
function parseQuoteHeader(quote: string): { title: string; body: string } {
  const stored = replaceAtEnd(
    quote.trim(),
    tailOnOneLine,
    ([, title, type, fields]) =>
      `\n标题：${title}\n类型：${type}${fields!.replaceAll(beforeField, '\n')}`,
  ).split(/\r?\n/);

  let title = '';
  const isHeader = (line: string) => !line.trim() || headerLine.test(line.trim());
  const first = stored.findIndex((line) => !isHeader(line));
  const lines = first < 0 ? [] : stored.slice(first);
  for (const line of first < 0 ? stored : stored.slice(0, first))
    title = titleLine.exec(line.trim())?.[1] ?? title;
  const heading = title ? undefined : /^#{1,3}\s+(\S.*)$/.exec(lines[0]?.trim() ?? '')?.[1];
  if (heading) {
    title = heading;
    lines.shift();
  }
  while (lines.at(-1)?.trim() === '') lines.pop();

  const isTrailing = (line: string) => trailingLine.test(line.trim());
  const trailing = lines.findLastIndex((line) => !isTrailing(line));
  const trailingTitle = titleLine.exec(lines[trailing]?.trim() ?? '')?.[1];
  if (trailingTitle && momentTypeLine.test(lines[trailing + 1]?.replaceAll(/\s/g, '') ?? '')) {
    lines.splice(trailing);
    title ||= trailingTitle;
  }
  const body = replaceAtEnd(lines.join('\n').trim(), sourceTail, '').trim();
  return { title: title.trim(), body: body.replace(bodyLabel, '') };
}

const isListMarker = (word = '') => /^[-*+]$/.test(word);

/** Restores the line breaks before headings and list items, in a text that was stored as a single line. */
function unflatten(body: string): string {
  if (body.includes('\n') || !/(?:^|\s)#{1,6}\s/.test(body)) return body;
  // Words have even indexes, and the spaces between them odd ones.
  const parts = body.split(/([ \t]+)/);
  return parts
    .map((part, index) => {
      if (index % 2 === 0) return part;
      const [before, next] = [parts[index - 1]!, parts[index + 1]];
      const opensItem = isListMarker(next) && parts[index + 3] && !/[-*+]$/.test(before);
      const opensHeading = /^#{1,6}$/.test(next ?? '') && parts[index + 2];
      return opensItem || opensHeading ? '\n' : part;
    })
    .join('');
}

const plainLine = (line: string) =>
  line
    .replace(/^(?:>\s*)+/, '')
    .replace(/^(?:[-*+]\s+)+/, '')
    .replaceAll(/!?\[([^[\]]*)\]\([^()]*\)/g, '$1')
    .replaceAll(/\*\*([^*]+)\*\*|__([^_]+)__|`([^`]+)`/g, '$1$2$3')
    .trim();

/** Returns the title and the text of a stored quote, without metadata and Markdown. */
export function cleanEvidenceQuote(quote: string): CleanQuote {
  const found = oneLineHeader.exec(quote.slice(0, longestHeader));
  const isOneLine = found && !/[\r\n]/.test(found[0]);
  const { title, body } = isOneLine
    ? { title: found[1]!.trim(), body: quote.slice(found[0].length) }
    : parseQuoteHeader(quote);
  const lines = unflatten(body)
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter((line) => !/^#{1,6}\s/.test(line))
    .map(plainLine);
  return { title, text: lines.filter(Boolean).join('\n') };
}
