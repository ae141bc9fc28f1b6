/*
 * Renders one transcript segment as an article, with the speaker's name in that person's tone, the
 * start time and the text. The segment ID is written to the DOM as `data-segment-id`.
 */
import { lineTime } from '#features/live/transcript/lineTime.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';

/** Shows a segment of a live transcript with its speaker and time. */
export function LiveShareUtterance({ segment }: { segment: EditableTranscriptSegment }) {
  // The tones come from the provider around the list, so this component belongs inside a
  // `PersonToneProvider`.
  const toneClass = useToneClass();
  const { segment_id, speaker_display_name, start_ms, text } = segment;
  // If the label is empty, the name is left out, and `ml-auto` still keeps the time at the right
  // edge.
  const speaker = speakerLabel(speaker_display_name);
  const { label, dateTime } = lineTime(start_ms)!;
  return (
    <article data-segment-id={segment_id} className="pb-4">
      <header className="mb-0.5 flex items-center gap-2">
        {speaker && (
          <span className={`min-w-0 truncate text-sm font-semibold ${toneClass(speaker)}`}>
            {speaker}
          </span>
        )}
        <time dateTime={dateTime} className="ml-auto text-xs text-faint tabular-nums">
          {label}
        </time>
      </header>
      <p className="wrap-anywhere">{text}</p>
    </article>
  );
}
