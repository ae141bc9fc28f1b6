/*
 * Copies a summary as plain text or HTML without knowing the form of each kind of section. It
 * walks through whatever a section contains and gathers the strings, except under keys listed as
 * unread. Both copies are built from the same parts, so they agree on the title, the lead and the
 * order.
 */
import '#base/unbuilt.ts';
import type { MomentDetail } from '#features/moments/momentDetail.ts';
import { element, headingStyles, page, tidy } from './clipboardText.ts';

/** What nobody reads in a section. */
const unread = new Set(
  [
    ['id', 'kind', 'type', 'status', 'origin', 'sources', 'template_json', 'speaker_text'],
    ['severity', 'difficulty', 'role', 'attendance', 'presentation', 'causal_status'],
    // Places in the same section.
    ['from', 'to', 'correct_ids'],
    // It stands above the section.
    ['title', 'last_edited_at'],
  ].flat(),
);

/** Every text of a section, in its order. */
function textsOf(value: unknown): string[] {
  // Blank strings give nothing, and neither do numbers and booleans, which fall through to the
  // last check.
  if (typeof value === 'string') return value.trim() ? [value.trim()] : [];
  if (Array.isArray(value)) return value.flatMap(textsOf);
  if (typeof value !== 'object' || value === null) return [];
  // The title is among the unread keys, so it is fetched separately. This puts it before the other
  // texts, wherever it stands in the object.
  const { title } = value as { title?: unknown };
  const others = Object.entries(value).filter(([key]) => !unread.has(key));
  // A text that occurs twice within an object is kept once, at its first place: a title "Tea" with
  // the texts "Tea" and "Milk" gives "Tea", "Milk".
  return [...new Set([...textsOf(title), ...others.flatMap(([, each]) => textsOf(each))])];
}

/**
 * The section's title is blanked before its texts are gathered, because it already serves as the
 * heading and would otherwise appear twice.
 */
function summaryParts({ moment, summary_document }: MomentDetail) {
  const sections = summary_document?.sections ?? [];
  const hasBody = sections.some(({ kind }) => kind === 'full_content');
  // A missing or blank document title falls back to that of the moment. The lead is left empty if
  // a section holds the full content.
  return {
    title: summary_document?.title.trim() || moment.title,
    lead: hasBody ? '' : (moment.summary ?? ''),
    sections: sections.map((section) => ({
      title: section.title,
      texts: textsOf({ ...section, title: undefined }),
    })),
  };
}

/** The summary as plain text. */
export function summaryPlainText(detail: MomentDetail): string {
  const { title, lead, sections } = summaryParts(detail);
  const lines = sections.flatMap((section) => [section.title, '', ...section.texts, '']);
  return tidy([title, '', lead, '', ...lines].join('\n'));
}

/** The same for a clipboard that keeps looks. */
export function summaryHtml(detail: MomentDetail): string {
  const { title, lead, sections } = summaryParts(detail);
  const paragraph = (text: string) => element('p', 'margin:7px 0;line-height:1.7', text);
  // Without a lead, its paragraph is left out entirely, so no empty element is copied.
  return page([
    element('h1', headingStyles[0]!, title),
    ...(lead ? [paragraph(lead)] : []),
    ...sections.flatMap((section) => [
      element('h2', headingStyles[1]!, section.title),
      ...section.texts.map(paragraph),
    ]),
  ]);
}
