import { randomUuid } from '#base/random.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { t } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { recordContentFailure } from '#transport/telemetry/behaviorAnalytics.ts';
import { exportsApi } from './api.ts';
import type { ExportDownload, ExportInput } from './calls.ts';

type Content = ExportInput['content_type'];
type Format = ExportInput['format'];

/** A file that was asked for and whose download has not begun yet. */
interface BegunExport {
  idempotencyKey: string;
  exportId?: string;
}

export interface AuthorizedExport {
  download: ExportDownload;
  /** To be called once the download has begun: the next export then makes a new file. */
  complete: () => void;
}

const begun = new Map<string, BegunExport>();

/** `state` names what the moment is like: once it has changed, an earlier file would be the wrong one. */
const keyOf = (momentId: number, content: Content, format: Format, state = '') =>
  `${momentId}:${content}:${format}:${state}`;

async function request(
  ...[momentId, content, format, state]: Parameters<typeof keyOf>
): Promise<AuthorizedExport> {
  const isSameSession = sessionGuard();
  const key = keyOf(momentId, content, format, state);
  const mine = begun.get(key) ?? { idempotencyKey: randomUuid() };
  begun.set(key, mine);
  const stillOurs = <Answer>(answer: Answer): Answer => {
    if (!isSameSession()) throw new Error(t('errors.sessionChanged'));
    return answer;
  };
  const forget = () => {
    if (begun.get(key) === mine) begun.delete(key);
  };

  mine.exportId ??= stillOurs(
    await exportsApi.createExport({
      moment_id: momentId,
      content_type: content,
      format,
      idempotency_key: mine.idempotencyKey,
    }),
  ).export_id;
  try {
    const download = stillOurs(await exportsApi.getExportDownload(mine.exportId));
    return { download, complete: forget };
  } catch (failure) {
    // A file that the service no longer has would never come.
    if (isNotFoundError(failure)) forget();
    throw failure;
  }
}

function reportFailure(momentId: number, format: Format, failure: unknown): void {
  if (format !== 'long_image' && format !== 'docx' && format !== 'pdf') return;
  recordContentFailure(momentId, 'export', format, failure);
}

/** Has the service make a file of a moment. A repeated try goes on with what the earlier one began. */
export const authorizeExport = singleFlight(async (...asked: Parameters<typeof keyOf>) => {
  try {
    return await request(...asked);
  } catch (failure) {
    const [momentId, , format] = asked;
    // Whoever waits for the file hears of its own failure only.
    reportFailure(momentId, format, failure);
    throw failure;
  }
}, keyOf);
