import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { formatClock } from '#texts/formatClock.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { element, headingStyles, page, tidy } from './clipboardText.ts';

interface TranscriptItem {
  /** Who speaks, and when. */
  meta?: string;
  text: string;
}

function transcriptItems({
  editable_transcript,
  transcript_text,
  sources,
}: MomentDetail): TranscriptItem[] {
  const segments = (editable_transcript?.segments ?? []).filter(({ text }) => text.trim());
  if (segments.length > 0) {
    return segments.map(({ text, speaker_display_name, speaker_id, start_ms }) => {
      const speaker = speakerLabel(speaker_display_name) || speakerLabel(speaker_id);
      const time = formatClock(Math.max(0, start_ms) / 1000);
      return { text: text.trim(), meta: [speaker, time].filter(Boolean).join(' · ') };
    });
  }
  const written = sources.map(({ text = '' }) => text.trim()).filter(Boolean);
  return (transcript_text?.trim() || written.join('\n\n'))
    .split(/\n+/)
    .map((line) => ({ text: line.trim() }))
    .filter(({ text }) => text);
}

/** The transcript as plain text, under a heading. */
export function transcriptText(detail: MomentDetail, label: string): string {
  const items = transcriptItems(detail).flatMap(({ meta, text }) =>
    meta ? [meta, text, ''] : [text, ''],
  );
  return tidy([detail.moment.title, '', label, '', ...items].join('\n'));
}

/** The same for a clipboard that keeps looks. */
export function transcriptHtml(detail: MomentDetail, label: string): string {
  const items = transcriptItems(detail).map(({ meta, text }) => {
    const said = element('p', 'margin:0 0 12px;line-height:1.7', text);
    if (!meta) return said;
    const who = element('strong', 'font-weight:700', meta);
    return `<p style="margin:16px 0 5px;color:#5f6368">${who}</p>${said}`;
  });
  return page([
    element('h1', headingStyles[0]!, detail.moment.title),
    element('h2', headingStyles[1]!, label),
    ...items,
  ]);
}
