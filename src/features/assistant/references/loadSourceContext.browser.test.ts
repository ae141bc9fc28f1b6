/*
 * Checks against the sample service that loaded source context follows the present state of a
 * moment: whose it is, and what its text says after a correction. Each test signs in, reads a
 * sample moment by its title, builds a reference to it by hand and compares the resulting lines.
 */
import { expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { noteColleagueMoments } from '#features/moments/colleagueMoments.ts';
import { momentsApi } from '#models/moments/api.ts';
import { transcriptsApi } from '#models/transcripts/api.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { loadSourceContext } from './loadSourceContext.ts';

/** Returns a sample conversation or note with its transcript. */
async function read(title: string) {
  // The list is used only to find the id, so the sample titles must match exactly.
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find((each) => each.title === title)!;
  return withMomentTranscript(await momentsApi.getMoment(id, ['transcript']));
}

/**
 * The labels left empty don't matter to the lines compared here.
 */
const names = { user: 'Me', assistant: '', speaker: 'Somebody', image: '', file: '' };

test("doesn't show words as the user's own if a colleague has marked them as theirs", async () => {
  storeTokens(await service.signIn());
  const detail = await read('Moving the workshop to Mill Lane');
  const { id } = detail.moment;
  // Only a segment marked "self" can switch sides, since any other speaker is shown on the left
  // for every owner.
  const own = detail.editable_transcript!.segments.find(
    ({ speaker_subject }) => speaker_subject === 'self',
  )!;
  const reference = {
    source: 'vorlane_moment',
    external_id: String(id),
    source_anchor: { kind: 'moment_transcript', segment_ids: [own.segment_id] },
  } as ProfileChatReference;
  // Loads the context afresh on each call, so the second call sees the changed ownership.
  const cited = async () =>
    (await loadSourceContext(reference, names))!.lines.find(({ evidence }) => evidence);
  expect(await cited()).toMatchObject({ actor: 'user', side: 'right' });
  // This works only while the moment is absent from the moment store, because a moment found there
  // counts as the user's own before colleague access is looked up.
  noteColleagueMoments([id], { access: 'read', projectId: '' });
  expect(await cited()).toMatchObject({ actor: 'speaker', side: 'left' });
});

test('shows the corrected text of a note, not the original one', async () => {
  storeTokens(await service.signIn());
  const { moment, sources, editable_transcript } = await read('Ideas for the spring newsletter');
  const { segments, revision } = editable_transcript!;
  // Rewrites the first segment and deletes the rest, so the corrected note consists of exactly one
  // sentence.
  const edits = segments.map(({ segment_id }, index) =>
    index === 0
      ? { kind: 'upsert' as const, segment_id, text: 'Nothing about the shed.' }
      : { kind: 'delete' as const, segment_id },
  );
  await transcriptsApi.updateMomentTranscript(moment.id, edits, revision);
  // Cites every source of the note. The first cited text then carries the whole corrected text and
  // further ones are dropped, which is why a single line is expected.
  const reference = {
    source: 'vorlane_moment',
    external_id: String(moment.id),
    source_anchor: {
      kind: 'moment_content',
      source_ids: sources.map(({ source_id }) => source_id),
      asset_ids: [],
    },
  } as unknown as ProfileChatReference;
  const { lines } = (await loadSourceContext(reference, names))!;
  expect(lines.map(({ text }) => text)).toEqual(['Nothing about the shed.']);
});
