import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { ProjectInvitationSchema } from '#schema/vorlane/project/v1/invitation_pb.ts';
import { ProjectMemberSchema } from '#schema/vorlane/project/v1/member_pb.ts';
import { ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import { SnapshotFileSchema, SnapshotStateSchema } from '#schema/vorlane/project/v1/snapshot_pb.ts';
import { mapCreatedInvitation, mapProjectInvitation, mapProjectMember } from './memberRecords.ts';
import { mapProject } from './records.ts';
import { mapSnapshotFile, mapSnapshotState } from './snapshotRecords.ts';

test('a project without figures reads as an empty one', () => {
  const json = { projectId: 'p', role: 2, owner: { userId: 0 }, boundDevices: [{ platform: 1 }] };
  expect(mapProject(fromJson(ProjectSchema, json))).toMatchObject({
    role: 'editor',
    owner: undefined,
    usage: { file_count: 0, total_bytes: 0, updated_at: undefined },
    bound_devices: [{ platform: 'other' }],
  });
});

const user = { userId: '7' };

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
])('refuses a record that says too little: %s', (read, problem) => {
  expect(read).toThrow(`Invalid API response: ${problem}`);
});

test('an invitation in an unknown state is of no use, and nobody is invited as owner', () => {
  const json = { invitationId: 'i', role: 1 };
  expect(mapProjectInvitation(fromJson(ProjectInvitationSchema, json))).toMatchObject({
    status: 'expired',
    role: 'viewer',
  });
});

test.each([
  [
    { source: 1, sizeBytes: '5' },
    { source: 'device', size_bytes: 5 },
  ],
  [{ source: 2 }, { source: 'assistant' }],
  [{ source: 9 }, { source: 'unknown' }],
  [{}, { source: 'unknown', updated_at: undefined }],
])('a file of the copy in the cloud tells who wrote it: %j', (json, record) => {
  expect(mapSnapshotFile(fromJson(SnapshotFileSchema, json))).toMatchObject(record);
});

test('a project without a copy in the cloud has an empty one', () => {
  expect(mapSnapshotState()).toEqual({ revision: 0, file_count: 0, total_bytes: 0 });
  const state = fromJson(SnapshotStateSchema, { revision: '7', fileCount: '2' });
  expect(mapSnapshotState(state)).toMatchObject({ revision: 7, file_count: 2 });
});
