/*
 * Serves the files of a project's cloud snapshot and takes in new ones. Uploading has three steps:
 * `prepare` tells which contents are missing and gives a form for each, the client sends the bytes
 * to those addresses, and `commit` records the changes in the snapshot. Contents are found by
 * project and SHA-256 hash, so a file entry only has to name its hash. Reading takes any member,
 * while preparing and committing need an editor.
 */
import { extname } from 'node:path';
import { ProjectRole } from '#schema/vorlane/project/v1/project_pb.ts';
import {
  CommitSnapshotRequestSchema,
  CommitSnapshotResponseSchema,
  PrepareSnapshotUploadRequestSchema,
  PrepareSnapshotUploadResponseSchema,
} from '#schema/vorlane/project/v1/snapshot_commit_pb.ts';
import {
  ListSnapshotFilesRequestSchema,
  ListSnapshotFilesResponseSchema,
  ReadSnapshotFileRequestSchema,
  ReadSnapshotFileResponseSchema,
  SnapshotFileDownloadSchema,
  SnapshotFileSource,
} from '#schema/vorlane/project/v1/snapshot_pb.ts';
import type { Controller } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { askedProject, findProject, type OpenProject } from './access.ts';
import { deviceOf } from './devices.ts';
import { changeSnapshot, contentKey, projectSnapshot, getVersion } from './snapshot.ts';

/**
 * Number of characters returned when the request gives no `maxChars` or 0.
 */
const usualChars = 8000;

/**
 * A character of several bytes can be split between two pieces. The `stream` option holds back its
 * first bytes until the next piece arrives, and the last call without bytes flushes what is left,
 * so a file cut off inside a character ends in a replacement character.
 */
async function* textIn(pieces: AsyncIterable<Uint8Array>) {
  const decoder = new TextDecoder();
  for await (const bytes of pieces) yield decoder.decode(bytes, { stream: true });
  yield decoder.decode();
}

/** Returns a condition for the addresses of files. They work only while the user is a member of the project. */
const memberGrant = ({ uid }: ApiRequest, { project }: OpenProject) =>
  `member ${uid} ${project.projectId}`;

/** Handles requests for the files of projects in the cloud. */
export const projectFiles: Controller = (context) => {
  const { state, objects, addresses } = context;
  const open = (call: ApiRequest, least?: ProjectRole) => askedProject(state, call, least);
  // Answers the grants that `memberGrant` writes. For user 7 and project p1 the grant is `member 7
  // p1`: the first word picks this function, and the other two are split here. Both places must
  // keep the same order and the single space.
  objects.grants.set('member', (subject) => {
    const [uid = '', id = ''] = subject.split(' ');
    return findProject(state, Number(uid), id) !== undefined;
  });

  function list(call: ApiRequest) {
    const { pageSize: limit, pageToken } = read(ListSnapshotFilesRequestSchema, call);
    const snapshot = projectSnapshot(state, open(call));
    // A project without a snapshot gives an empty page and no `state`, not an error.
    const { page, pageInfo } = cursorPage(snapshot?.files ?? [], { limit, pageToken });
    const { nextPageToken } = pageInfo;
    return reply(ListSnapshotFilesResponseSchema, {
      files: page,
      nextPageToken,
      state: snapshot?.state,
    });
  }

  function prepare(call: ApiRequest) {
    const project = open(call, ProjectRole.EDITOR);
    const { items } = read(PrepareSnapshotUploadRequestSchema, call);
    // Looks for the stored content itself, not for an entry in the snapshot. Content that was
    // uploaded but never committed therefore counts as present and needs no second upload.
    const isHere = (sha256: string) => objects.find(contentKey(project, sha256)) !== undefined;
    const missing = items.filter(({ sha256 }) => !isHere(sha256));
    return reply(PrepareSnapshotUploadResponseSchema, {
      tickets: missing.map(({ sha256, sizeBytes }) => {
        const key = contentKey(project, sha256);
        const type = 'application/octet-stream';
        const size = Number(sizeBytes);
        // The form is bound to the announced hash and to the caller's membership, besides the key,
        // type and size.
        const conditions = { sha256, grant: memberGrant(call, project) };
        const form = addresses.uploadForm(call.headers.host!, key, type, size, conditions);
        const { uploadUrl, formFields, expiresAt } = form;
        return { sha256, uploadUrl, formFields, expiresAt };
      }),
      presentSha256: items.map(({ sha256 }) => sha256).filter(isHere),
    });
  }

  function commit(call: ApiRequest) {
    const project = open(call, ProjectRole.EDITOR);
    const { changes, deviceId } = read(CommitSnapshotRequestSchema, call);
    // An unknown `deviceId` doesn't stop the commit. The change is then recorded without a
    // computer name.
    const deviceName = deviceOf(state, project, deviceId)?.deviceName;
    const writer = { source: SnapshotFileSource.DEVICE, deviceName };
    return reply(CommitSnapshotResponseSchema, {
      ...changeSnapshot(context, project, changes, writer),
      idempotency: {},
    });
  }

  function download(call: ApiRequest) {
    const project = open(call);
    const file = getVersion(state, project, call.params.version!);
    const key = contentKey(project, file.sha256);
    const { url, expiresAt } = addresses.forReading(call.headers.host!, key, {
      grant: memberGrant(call, project),
      filename: file.path.split('/').at(-1)!,
    });
    return reply(SnapshotFileDownloadSchema, {
      file,
      downloadUrl: url,
      expiresAt,
    });
  }

  async function readText(call: ApiRequest) {
    const project = open(call);
    const { path, offset, maxChars } = read(ReadSnapshotFileRequestSchema, call);
    const file = projectSnapshot(state, project)?.files.find((each) => each.path === path);
    if (!file) throw new HttpError(404, 'PROJECT_FILE_NOT_FOUND', 'There is no such file');
    // The window runs from `offset` up to but not including `end`. With offset 0 and no
    // `maxChars`, a text of 8001 characters returns 8000 of them and `nextOffset` 8000, and a text
    // of exactly 8000 returns -1, which means nothing is left.
    const end = Number(offset) + (maxChars || usualChars);
    let content = '';
    let totalChars = 0;
    // Read the file in pieces, because the whole text could fill the memory.
    for await (const text of textIn(objects.stream(contentKey(project, file.sha256)))) {
      // A zero character marks the file as not being text. Every piece is checked, so one far
      // behind the requested window fails the request too. The message names the extension, or the
      // whole path if there is none.
      if (text.includes('\0'))
        throw new HttpError(400, 'PROJECT_FILE_NOT_TEXT', `${extname(path) || path} holds no text`);
      // This loop goes by code points, so an emoji outside the basic plane counts as one character
      // and is never cut in half. Counting goes on after the window is full, because `totalChars`
      // covers the whole file.
      for (const char of text) {
        if (totalChars >= offset && totalChars < end) content += char;
        totalChars += 1;
      }
    }
    return reply(ReadSnapshotFileResponseSchema, {
      file,
      content,
      totalChars: BigInt(totalChars),
      nextOffset: BigInt(end < totalChars ? end : -1),
    });
  }

  return {
    calls: [
      ['GET', '/projects/{id}/snapshot/files', 'user', list],
      ['POST', '/projects/{id}/snapshot:prepareUpload', 'user', prepare],
      ['POST', '/projects/{id}/snapshot:commit', 'user', commit],
      ['GET', '/projects/{id}/snapshot/versions/{version}:download', 'user', download],
      ['POST', '/projects/{id}/snapshot:read', 'user', readText],
    ],
  };
};
