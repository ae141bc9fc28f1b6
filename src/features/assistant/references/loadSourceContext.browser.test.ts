import { expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { noteColleagueMoments } from '#features/moments/colleagueMoments.ts';
import { momentsApi } from '#models/moments/api.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import type { ProfileChatReference } from '../chat/records.ts';
import { loadSourceContext } from './loadSourceContext.ts';

const names = { user: 'Me', assistant: '', speaker: 'Somebody', image: '', file: '' };

test("doesn't show words as the user's own if a colleague has marked them as theirs", async () => {
  storeTokens(await service.signIn());
  const { moments } = await momentsApi.listMoments();
  const { id } = moments.find(({ title }) => title === 'Moving the workshop to Mill Lane')!;
  const detail = await withMomentTranscript(await momentsApi.getMoment(id, ['transcript']));
  const own = detail.editable_transcript!.segments.find(
    ({ speaker_subject }) => speaker_subject === 'self',
  )!;
  const reference = {
    source: 'vorlane_moment',
    external_id: String(id),
    source_anchor: { kind: 'moment_transcript', segment_ids: [own.segment_id] },
  } as ProfileChatReference;
  const read = async () =>
    (await loadSourceContext(reference, names))!.lines.find(({ evidence }) => evidence);
  expect(await read()).toMatchObject({ actor: 'user', side: 'right' });
  noteColleagueMoments([id], { access: 'read', projectId: '' });
  expect(await read()).toMatchObject({ actor: 'speaker', side: 'left' });
});
