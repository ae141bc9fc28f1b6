import { randomUuid } from '#base/random.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { t } from '#i18n/texts.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { recordContentFailure } from '#transport/telemetry/behaviorAnalytics.ts';
import { exportsApi } from './api.ts';
import type { ExportDownload, ExportInput } from './calls.ts';

type Content = ExportInput['content_type'];
type Format = ExportInput['format'];

/** A file that was requested, but whose download has not begun yet. */
interface PendingExport {
  idempotencyKey: string;
  exportId?: string;
}

export interface AuthorizedExport {
  download: ExportDownload;
  /** Must be called once the download has begun. The next export then creates a new file. */
  complete: () => void;
}

const pendingExports = new Map<string, PendingExport>();

/** `state` changes with each edit of the moment, so that no outdated file is downloaded. */
const keyOf = (momentId: number, content: Content, format: Format, state = '') =>
  `${momentId}:${content}:${format}:${state}`;

async function request(
  ...[momentId, content, format, state]: Parameters<typeof keyOf>
): Promise<AuthorizedExport> {
  const isSameSession = sessionGuard();
  const key = keyOf(momentId, content, format, state);
  const pending = pendingExports.get(key) ?? { idempotencyKey: randomUuid() };
  pendingExports.set(key, pending);
  const stillOurs = <Answer>(answer: Answer): Answer => {
    if (!isSameSession()) throw new Error(t('errors.sessionChanged'));
    return answer;
  };
  const forget = () => {
    if (pendingExports.get(key) === pending) pendingExports.delete(key);
  };

  pending.exportId ??= stillOurs(
    await exportsApi.createExport({
      moment_id: momentId,
      content_type: content,
      format,
      idempotency_key: pending.idempotencyKey,
    }),
  ).export_id;
  try {
    const download = stillOurs(await exportsApi.getExportDownload(pending.exportId));
    return { download, complete: forget };
  } catch (failure) {
    // If the service no longer has the file, the next attempt must create a new one.
    if (isNotFoundError(failure)) forget();
    throw failure;
  }
}

function reportFailure(momentId: number, format: Format, failure: unknown): void {
  if (format !== 'long_image' && format !== 'docx' && format !== 'pdf') return;
  recordContentFailure(momentId, 'export', format, failure);
}

/**
 * Requests a file with the content of a moment. A retry continues the earlier attempt instead of creating another file.
 */
export const authorizeExport = singleFlight(async (...parameters: Parameters<typeof keyOf>) => {
  try {
    return await request(...parameters);
  } catch (failure) {
    const [momentId, , format] = parameters;
    reportFailure(momentId, format, failure);
    throw failure;
  }
}, keyOf);
