/*
 * Turns project messages from the service into plain records with snake_case fields. `mapProject`
 * builds a whole project and hands its parts to the mappers for users, usage and devices;
 * `mapProjectMoment` reuses the user mapper. Missing usage becomes zeros and a missing user
 * becomes undefined, but a project without an id or a readable role is refused with an
 * `invalidReply` error. The mappers keep no state, so they can be called in any order.
 */
import { ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import type { ProjectMoment } from '#schema/vorlane/project/v1/project_moment_pb.ts';
import {
  type DeviceBinding,
  type Project,
  ProjectRole as ProjectRoleEnum,
  type ProjectUsage,
  type ProjectUser,
} from '#schema/vorlane/project/v1/project_pb.ts';
import { invalidReply, timestampToIso } from '#transport/calls/replyChecks.ts';

export type ProjectRole = WordOf<typeof ProjectRoleEnum>;

export interface ProjectUserRecord {
  /** The id as decimal text. */
  user_id: string;
  display_name: string;
  avatar_url: string;
}

/** The number and size of a project's files, on its computers and in the cloud. */
export interface ProjectUsageRecord {
  file_count: number;
  total_bytes: number;
  snapshot_file_count: number;
  snapshot_bytes: number;
  updated_at?: string;
}

/** A computer that has a folder for the project. */
export interface ProjectDeviceRecord {
  device_id: string;
  device_name: string;
  /**
   * 'other' stands for each platform that has no entry in `platforms`.
   */
  platform: 'macos' | 'windows' | 'linux' | 'other';
  bound_at?: string;
  last_seen_at?: string;
  online: boolean;
}

/** The project to which a recording or a thread belongs. */
export interface ProjectReference {
  id: string;
  name: string;
}

export interface ProjectRecord {
  project_id: string;
  name: string;
  description: string;
  /** The role of the signed-in user. */
  role: ProjectRole;
  /**
   * Undefined if the message has no owner, or an owner without a user id.
   */
  owner?: ProjectUserRecord;
  member_count: number;
  linked_moment_count: number;
  usage: ProjectUsageRecord;
  bound_devices: ProjectDeviceRecord[];
  snapshot_revision: number;
  created_at?: string;
  updated_at?: string;
  /** Whether scripts may run in the project. */
  exec_enabled: boolean;
  /**
   * This is the message's own array, not a copy, so a change in place also changes the message.
   */
  ignore_rules: string[];
}

/** A moment that a member has added to a project. */
export interface ProjectMomentRecord {
  moment_id: number;
  title: string;
  occurred_at?: string;
  duration_sec: number;
  linked_at?: string;
  linked_by?: ProjectUserRecord;
}

/**
 * An unset protobuf number reads as zero, so an id of 0 is treated like a missing user and gives
 * undefined. An id of 42 becomes '42'.
 */
export const mapProjectUser = (user?: ProjectUser): ProjectUserRecord | undefined =>
  user?.userId
    ? { user_id: String(user.userId), display_name: user.displayName, avatar_url: user.avatarUrl }
    : undefined;

/**
 * Accepts undefined and then returns zero counts, so that `usage` in a project record is always
 * present. `Number` is exact only up to 2^53 - 1: a count of 9007199254740993 would become
 * 9007199254740992.
 */
export const mapProjectUsage = (usage?: ProjectUsage): ProjectUsageRecord => ({
  file_count: Number(usage?.fileCount ?? 0),
  total_bytes: Number(usage?.totalBytes ?? 0),
  snapshot_file_count: Number(usage?.snapshotFileCount ?? 0),
  snapshot_bytes: Number(usage?.snapshotBytes ?? 0),
  updated_at: timestampToIso(usage?.updatedAt),
});

const platforms = new Map<ClientPlatform, ProjectDeviceRecord['platform']>([
  [ClientPlatform.MACOS, 'macos'],
  [ClientPlatform.WINDOWS, 'windows'],
  [ClientPlatform.LINUX, 'linux'],
]);

export const mapProjectDevice = (device: DeviceBinding): ProjectDeviceRecord => ({
  device_id: device.deviceId,
  device_name: device.deviceName,
  platform: platforms.get(device.platform) ?? 'other',
  bound_at: timestampToIso(device.boundAt),
  last_seen_at: timestampToIso(device.lastSeenAt),
  online: device.online,
});

/**
 * `holder` only names the message in the error: with 'project', the text is `project.role
 * missing`. There is no fallback word, so callers can rely on the result being a real role.
 */
export function requireProjectRole(role: ProjectRoleEnum, holder: string): ProjectRole {
  const word = enumWord(ProjectRoleEnum, role);
  if (!word) throw invalidReply(`${holder}.role missing`);
  return word;
}

export function mapProject(project: Project): ProjectRecord {
  // Protobuf gives an unset string as '', so this catches a reply that lacks the id. It runs
  // before any part is mapped.
  if (!project.projectId) throw invalidReply('project_id missing');
  return {
    project_id: project.projectId,
    name: project.name,
    description: project.description,
    role: requireProjectRole(project.role, 'project'),
    owner: mapProjectUser(project.owner),
    member_count: project.memberCount,
    linked_moment_count: project.linkedMomentCount,
    usage: mapProjectUsage(project.usage),
    bound_devices: project.boundDevices.map(mapProjectDevice),
    snapshot_revision: Number(project.snapshotRevision),
    created_at: timestampToIso(project.createdAt),
    updated_at: timestampToIso(project.updatedAt),
    exec_enabled: project.execEnabled,
    ignore_rules: project.ignoreRules,
  };
}

export const mapProjectMoment = (moment: ProjectMoment): ProjectMomentRecord => ({
  moment_id: Number(moment.momentId),
  title: moment.title,
  occurred_at: timestampToIso(moment.occurredAt),
  duration_sec: moment.durationSec,
  linked_at: timestampToIso(moment.linkedAt),
  linked_by: mapProjectUser(moment.linkedBy),
});

/** A file to show, from the cloud or from the folder on this computer. */
export interface ReviewedFile {
  projectId?: string;
  path: string;
  source: 'cloud' | 'local';
  versionId?: string;
}
