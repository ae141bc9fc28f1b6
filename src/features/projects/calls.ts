/*
 * Builds the requests for projects, their moments and the computers registered for them, and turns
 * the replies into the app's own records. A call puts its ids into the URL, packs its input into a
 * schema message where it has a body, and leaves the conversion of the reply to the mappers in
 * `records.ts`. Lists come back as cursor pages, and the caller passes a page token to get a
 * further one. The calls share no state, but `device/binding.ts` relies on an order: it registers
 * the computer before it binds a folder.
 */
import { ClientPlatform } from '#schema/common/v1/client_pb.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  RegisterDeviceBindingRequestSchema,
  ReportLocalIndexRequestSchema,
} from '#schema/vorlane/project/v1/device_binding_pb.ts';
import { ListProjectMomentsResponseSchema } from '#schema/vorlane/project/v1/project_moment_pb.ts';
import {
  CreateProjectRequestSchema,
  DeviceBindingSchema,
  LeaveProjectRequestSchema,
  ListProjectsResponseSchema,
  ProjectSchema,
  ProjectUsageSchema,
  UpdateProjectRequestSchema,
} from '#schema/vorlane/project/v1/project_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import {
  mapProject,
  mapProjectDevice,
  mapProjectMoment,
  mapProjectUsage,
  type ProjectDeviceRecord,
  type ProjectRecord,
} from './records.ts';

export type ProjectScope = 'all' | 'owned' | 'shared';

/**
 * `all` has no name of its own, so its query gets an undefined scope.
 */
const scopeNames = {
  all: undefined,
  owned: 'PROJECT_LIST_SCOPE_OWNED',
  shared: 'PROJECT_LIST_SCOPE_SHARED_WITH_ME',
};

export const listProjects = (scope: ProjectScope, pageToken?: string) =>
  apiCall('GET', '/projects', {
    query: { scope: scopeNames[scope], 'page.page_token': pageToken },
    reply: ListProjectsResponseSchema,
    mayBeEmpty: true,
    read: ({ projects, pageInfo }) => toCursorPage(projects.map(mapProject), pageInfo),
  });

export const getProject = (projectId: string) =>
  apiCall('GET', path`/projects/${projectId}`, { reply: ProjectSchema, read: mapProject });

interface ProjectInput {
  name: string;
  description: string;
}

export const createProject = (input: ProjectInput) =>
  apiCall('POST', '/projects', {
    body: messageBody(CreateProjectRequestSchema, input),
    reply: ProjectSchema,
    read: mapProject,
  });

/**
 * An undefined field counts as not set. An empty `ignore_rules` list is truthy, so `[]` becomes `{
 * rules: [] }` in the request, which differs from leaving the rules out.
 */
export type ProjectPatch = Partial<
  Pick<ProjectRecord, 'name' | 'description' | 'ignore_rules' | 'exec_enabled'>
>;

/** Changes only the fields that are set in the patch. */
export const updateProject = (
  projectId: string,
  { name, description, ignore_rules, exec_enabled }: ProjectPatch,
) =>
  apiCall('PATCH', path`/projects/${projectId}`, {
    body: messageBody(UpdateProjectRequestSchema, {
      projectId,
      name,
      description,
      ignoreRules: ignore_rules && { rules: ignore_rules },
      execEnabled: exec_enabled,
    }),
    reply: ProjectSchema,
    read: mapProject,
  });

export const deleteProject = (projectId: string) => apiCall('DELETE', path`/projects/${projectId}`);

export const leaveProject = (projectId: string) =>
  apiCall('POST', path`/projects/${projectId}:leave`, {
    body: messageBody(LeaveProjectRequestSchema, { projectId }),
  });

export const listProjectMoments = (projectId: string, pageToken?: string) =>
  apiCall('GET', path`/projects/${projectId}/moments`, {
    query: { 'page.page_token': pageToken },
    reply: ListProjectMomentsResponseSchema,
    mayBeEmpty: true,
    read: ({ moments, pageInfo }) => toCursorPage(moments.map(mapProjectMoment), pageInfo),
  });

/** Registers this computer at the service as one that has a folder for the project. */
export async function registerProjectDevice(
  projectId: string,
  device: Pick<ProjectDeviceRecord, 'device_id' | 'device_name' | 'platform'>,
): Promise<ProjectDeviceRecord> {
  const { platform } = device;
  // Rules out `other` before `enumValue` looks up the platform. The function is async, so the
  // caller gets a rejected promise, and `registerAndBind` stops before it binds the folder.
  if (platform === 'other') throw new Error('Project devices must be desktop platforms');
  return apiCall('POST', path`/projects/${projectId}/devices`, {
    body: messageBody(RegisterDeviceBindingRequestSchema, {
      projectId,
      deviceId: device.device_id,
      deviceName: device.device_name,
      platform: enumValue(ClientPlatform, platform),
    }),
    reply: DeviceBindingSchema,
    read: mapProjectDevice,
  });
}

/**
 * Also takes back a registration in `registerAndBind` if no folder was bound and the project has
 * no earlier folder here.
 */
export const removeProjectDevice = (projectId: string, deviceId: string) =>
  apiCall('DELETE', path`/projects/${projectId}/devices/${deviceId}`);

/**
 * `BigInt` throws on fractions, so the number is rounded down first, and negative numbers become
 * zero: 12.7 gives 12n, and -3 gives 0n. NaN and Infinity still throw a RangeError.
 */
const toCount = (count: number) => BigInt(Math.max(0, Math.floor(count)));

/** Reports the number and size of the files in the project's folder on this computer. */
export const reportProjectLocalIndex = (
  projectId: string,
  deviceId: string,
  { file_count, total_bytes }: { file_count: number; total_bytes: number },
) =>
  apiCall('POST', path`/projects/${projectId}/devices/${deviceId}:reportIndex`, {
    body: messageBody(ReportLocalIndexRequestSchema, {
      projectId,
      deviceId,
      fileCount: toCount(file_count),
      totalBytes: toCount(total_bytes),
    }),
    reply: ProjectUsageSchema,
    mayBeEmpty: true,
    read: mapProjectUsage,
  });

/**
 * Reads the same message as the reply to `reportProjectLocalIndex`, so callers get the usage in
 * the same form from both.
 */
export const getProjectUsage = (projectId: string) =>
  apiCall('GET', path`/projects/${projectId}/usage`, {
    reply: ProjectUsageSchema,
    mayBeEmpty: true,
    read: mapProjectUsage,
  });
