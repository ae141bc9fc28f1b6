/*
 * Renders the transcript tab in a real browser with a moment loaded from the test service. The
 * setup signs in and loads one conversation, and each test spreads it into a changed copy, so the
 * shared object stays as loaded. The `Tab` wrapper supplies the editing state and the callbacks
 * that the tests don't check.
 */
import { service } from '#base/testing/service.ts';
import { useRef } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { useTranscriptEditing } from './edit/useTranscriptEditing.ts';
import { TranscriptTabBody } from './TranscriptTabBody.tsx';

/** A recorded conversation with a text file as an attachment. */
let talk: MomentDetail;

// The tokens are stored before the first request. The transcript comes from a separate call and is
// merged into the detail, where the tab reads it. If no title matches, the destructuring throws
// and the setup fails.
beforeAll(async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title.includes('how tides work'))!;
  const editable_transcript = await transcriptsApi.getMomentTranscript(id);
  talk = { ...(await momentsApi.getMoment(id)), editable_transcript };
});

interface TabProps {
  detail: MomentDetail;
  onSeekRecording?: (time: number) => void;
}

/**
 * The wrapper is a component because `useTranscriptEditing` is a hook and can't be called in the
 * test itself.
 */
function Tab({ detail, onSeekRecording = () => {} }: TabProps) {
  const rootRef = useRef(null);
  const editing = useTranscriptEditing({ momentId: 1, rootRef, onClosed: () => {} });
  return (
    <TranscriptTabBody
      detail={detail}
      processing={false}
      editing={editing}
      canEdit={false}
      onSaved={() => {}}
      onSeekRecording={onSeekRecording}
    />
  );
}

test('a note without a text still shows its attachments', async () => {
  const { moment, sources } = talk;
  // Only file sources are kept, with their text emptied, and every other source of text is null,
  // so the attachment is all that is left to show.
  const note: MomentDetail = {
    ...talk,
    moment: { ...moment, type: 'note' },
    sources: sources.flatMap((source) => (source.type === 'file' ? { ...source, text: '' } : [])),
    recording: undefined,
    editable_transcript: null,
    transcript_text: null,
  };
  renderElement(<Tab detail={note} />);
  await expect.element(page.getByText('No transcript', { exact: true })).toBeVisible();
  await expect.element(page.getByRole('button', { name: /Tide table/ })).toBeVisible();
});

test('a recording that only this device has can be played from a time in its transcript', async () => {
  const onSeekRecording = vi.fn();
  // The moment keeps its `duration_sec`, which is enough for the tab to pass on the seek callback.
  const notUploaded = { ...talk, recording: undefined };
  renderElement(<Tab detail={notUploaded} onSeekRecording={onSeekRecording} />);
  await page.getByRole('button', { name: '0:30' }).click();
  expect(onSeekRecording).toHaveBeenCalledOnce();

  // With neither a recording nor a length, the times are plain text, so no button has this name.
  const withoutLength = { ...talk.moment, duration_sec: undefined };
  renderElement(<Tab detail={{ ...notUploaded, moment: withoutLength }} />);
  await expect.element(page.getByRole('button', { name: '0:30' })).not.toBeInTheDocument();
});
