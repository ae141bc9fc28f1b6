/*
 * Builds messages from incomplete JSON and passes them to the record mappers. Some gaps get a
 * default, while a missing id, role, user or token makes the mapper throw.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { ProjectInvitationSchema } from '#schema/vorlane/project/v1/invitation_pb.ts';
import { ProjectMemberSchema } from '#schema/vorlane/project/v1/member_pb.ts';
import { ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import { SnapshotFileSchema, SnapshotStateSchema } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { mapCreatedInvitation, mapProjectInvitation, mapProjectMember } from './memberRecords.ts';
import { mapProject } from './records.ts';
import { mapSnapshotFile, mapSnapshotState } from './snapshotRecords.ts';

test('uses defaults for the missing parts of a project', () => {
  // Role 2 becomes `editor`, an owner with user id 0 counts as no owner, and platform 1 becomes
  // `other`.
  const json = { projectId: 'p', role: 2, owner: { userId: 0 }, boundDevices: [{ platform: 1 }] };
  expect(mapProject(fromJson(ProjectSchema, json))).toMatchObject({
    role: 'editor',
    owner: undefined,
    usage: { file_count: 0, total_bytes: 0, updated_at: undefined },
    bound_devices: [{ platform: 'other' }],
  });
});

const user = { userId: '7' };

// Most rows supply just enough to get past the earlier checks. With `projectId` set, for example,
// the mapper gets as far as the missing role.
test.each([
  [() => mapProject(fromJson(ProjectSchema, {})), 'project_id missing'],
  [() => mapProject(fromJson(ProjectSchema, { projectId: 'p' })), 'project.role missing'],
  [() => mapProjectMember(fromJson(ProjectMemberSchema, { role: 1 })), 'member.user missing'],
  [() => mapProjectMember(fromJson(ProjectMemberSchema, { user })), 'member.role missing'],
  [
    () => mapCreatedInvitation(fromJson(ProjectInvitationSchema, { invitationId: 'i' })),
    'invitation token missing',
  ],
  [() => mapProjectInvitation(fromJson(ProjectInvitationSchema, {})), 'invitation_id missing'],
])('rejects an incomplete record: %s', (read, problem) => {
  // `read` is passed uncalled so that `expect` can catch the error.
  expect(read).toThrow(`Invalid API response: ${problem}`);
});

test('treats an invitation with an unknown status as expired, and an invitation as owner as one for viewers', () => {
  // Role 1 stands for an owner, but the invitation is read as one for a viewer. The status is left
  // out.
  const json = { invitationId: 'i', role: 1 };
  expect(mapProjectInvitation(fromJson(ProjectInvitationSchema, json))).toMatchObject({
    status: 'expired',
    role: 'viewer',
  });
});

// Source 9 has no known meaning and gives `unknown`, as does a missing source. Sizes arrive as
// strings, so `'5'` becomes 5.
test.each([
  [
    { source: 1, sizeBytes: '5' },
    { source: 'device', size_bytes: 5 },
  ],
  [{ source: 2 }, { source: 'assistant' }],
  [{ source: 9 }, { source: 'unknown' }],
  [{}, { source: 'unknown', updated_at: undefined }],
])('reads who has written a file in the cloud: %j', (json, record) => {
  expect(mapSnapshotFile(fromJson(SnapshotFileSchema, json))).toMatchObject(record);
});

test('reads the state of a project without files in the cloud', () => {
  // Without a state, the mapper returns zeros instead of undefined.
  expect(mapSnapshotState()).toEqual({ revision: 0, file_count: 0, total_bytes: 0 });
  const state = fromJson(SnapshotStateSchema, { revision: '7', fileCount: '2' });
  expect(mapSnapshotState(state)).toMatchObject({ revision: 7, file_count: 2 });
});
