import { useState } from 'react';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { Announcement } from '#ui/status/Announcement.tsx';

/** After a lost connection, hundreds of lines may arrive at once. Only the newest ones are read aloud. */
const mostLines = 3;

/** Lets screen readers read new lines of a live transcript aloud. */
export function NewLinesAnnouncement({ transcript }: { transcript: EditableTranscript | null }) {
  const [seenTranscript, setSeenTranscript] = useState(transcript);
  const [text, setText] = useState('');
  if (seenTranscript !== transcript) {
    setSeenTranscript(transcript);
    const seenIds = new Set(seenTranscript?.segments.map(({ segment_id }) => segment_id));
    const added = transcript?.segments.filter(({ segment_id }) => !seenIds.has(segment_id)) ?? [];
    const lines = added.slice(-mostLines).map((segment) => segment.text);
    if (lines.length > 0) setText(lines.join(' '));
  }
  return <Announcement text={text} />;
}
