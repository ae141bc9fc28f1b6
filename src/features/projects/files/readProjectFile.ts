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

/** Reads the next part of a file. If the file is complete or has changed, reads it again from the beginning. */
export async function readProjectFile(
  file: ProjectFile,
  before?: FileContent,
): Promise<FileContent> {
  if (before?.binary) {
    const versionId = await findVersion(file);
    return versionId === before.version ? before : readCloud({ ...file, versionId }, 0);
  }
  const read = file.source === 'cloud' ? readCloud : readLocal;
  async function readOn(loaded: FileContent): Promise<FileContent> {
    const next = await read(file, loaded.nextOffset);
    // The file has changed between the two parts, so they don't fit together.
    if (next.version !== loaded.version) return read(file, 0);
    if (next.nextOffset === loaded.nextOffset)
      throw new Error('The next part of the file begins at the same position');
    return { ...next, text: loaded.text + next.text };
  }
  const goesOn = before !== undefined && before.nextOffset > 0;
  let content = goesOn ? await readOn(before) : await read(file, 0);
  const isSame = content.version !== undefined && content.version === before?.version;
  if (isSame && !goesOn) return before;
  while (content.nextOffset > 0 && content.text.length < (before?.text.length ?? 0))
    content = await readOn(content);
  return content;
}
