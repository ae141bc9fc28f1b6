import type { TextKey } from '#i18n/keys.ts';
import { snapshotApi } from '../api.ts';
import { getProjectsBridge } from '../device/projectsBridge.ts';
import { localToolFailureKey } from '../failures.ts';
import type { ReviewedFile } from '../records.ts';
import { type BinaryPreviewKind, binaryPreviewKind } from './binaryPreviewKind.ts';
import { listCloudFiles } from './listCloudFiles.ts';

/** The part of a file that has been read. */
export interface FileContent {
  text: string;
  /** The position of the next part, or -1 if the text is complete. */
  nextOffset: number;
  /** Whether the text was extracted from a document, such as a PDF. */
  extracted: boolean;
  /** The id of the version in the cloud, or the hash of a file on this computer. */
  version?: string;
  /** Set when the file isn't a text: its type, and the URL of its content. */
  binary?: { kind: BinaryPreviewKind; url: string };
}

type ProjectFile = ReviewedFile & { projectId: string };

/** An error in the folder on this computer, with the key of the message for the user. */
export class LocalFileFailure extends Error {
  constructor(readonly key: TextKey) {
    super(key);
  }
}

export const fileFailureKey = (
  failure: unknown,
  otherwise: TextKey = 'projects.files.failures.other',
): TextKey => (failure instanceof LocalFileFailure ? failure.key : otherwise);

async function readLocal({ projectId, path }: ProjectFile, offset: number): Promise<FileContent> {
  const outcome = await getProjectsBridge()!.readFile(projectId, { path, offset });
  if (!outcome.ok) throw new LocalFileFailure(localToolFailureKey(outcome.failure));
  const { content, nextOffset, extracted, sha256 } = outcome;
  return { text: content, nextOffset, extracted, version: sha256 };
}

/** Returns the id of the current version in the cloud. */
async function findVersion({ projectId, path }: ProjectFile): Promise<string | undefined> {
  const { files } = await listCloudFiles(projectId);
  return files.find((file) => file.path === path)?.version_id;
}

async function readCloud(file: ProjectFile, offset: number): Promise<FileContent> {
  const { projectId, path } = file;
  const kind = binaryPreviewKind(path);
  const versionId = kind && (file.versionId ?? (await findVersion(file)));
  if (versionId) {
    const { download_url } = await snapshotApi.getSnapshotFileDownload(projectId, versionId);
    const binary = { kind, url: download_url };
    return { text: '', nextOffset: -1, extracted: false, version: versionId, binary };
  }
  const window = await snapshotApi.readSnapshotFile(projectId, path, offset);
  const version = window.file?.version_id;
  return { text: window.content, nextOffset: window.next_offset, extracted: false, version };
}

const readPart = (file: ProjectFile, offset: number): Promise<FileContent> =>
  file.source === 'cloud' ? readCloud(file, offset) : readLocal(file, offset);

/** Adds the next part to a text. If the file has changed, the parts don't fit together, so reads it from the beginning. */
async function readNextPart(file: ProjectFile, loaded: FileContent): Promise<FileContent> {
  const next = await readPart(file, loaded.nextOffset);
  if (next.version !== loaded.version) return readPart(file, 0);
  if (next.nextOffset === loaded.nextOffset)
    throw new Error('The next part of the file begins at the same position');
  return { ...next, text: loaded.text + next.text };
}

/** Reads more parts until the text has at least this length. */
async function readUntil(
  length: number,
  file: ProjectFile,
  firstParts: FileContent,
): Promise<FileContent> {
  let content = firstParts;
  while (content.nextOffset > 0 && content.text.length < length)
    content = await readNextPart(file, content);
  return content;
}

/**
 * Reads the first part of a file. With `before`, reads the next part of an incomplete text, or checks whether a complete
 * file has changed. A changed text is read as far as before.
 */
export async function readProjectFile(
  file: ProjectFile,
  before?: FileContent,
): Promise<FileContent> {
  if (!before) return readPart(file, 0);
  if (before.binary) {
    const versionId = await findVersion(file);
    return versionId === before.version ? before : readCloud({ ...file, versionId }, 0);
  }
  const { text, nextOffset, version } = before;
  if (nextOffset > 0) return readUntil(text.length, file, await readNextPart(file, before));
  const content = await readPart(file, 0);
  const isSame = version !== undefined && version === content.version;
  return isSame ? before : readUntil(text.length, file, content);
}
