/*
 * Keeps the state of the one moment that is open: loads it, reads it again, and changes its title,
 * summary or tasks. The actions share that state through `get` and `set`, and pass whole moments
 * on to `accept`, `replaceMoment` or `follow`. Opening shows the detail before the transcript has
 * arrived, and then follows a moment that is still being processed. An answer can arrive after the
 * user has moved on, so loads, task changes and translations are compared with the current state
 * before they are written to it.
 */
import '#base/unbuilt.ts';
import { loadSummaryCapabilities } from '#features/summary/capabilities/loadSummaryCapabilities.ts';
import { loadSummaryDetailLevel } from '#features/summary/detailLevel.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import type { SummaryDocument, SummaryTask } from '#features/summary/model/records.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isForbiddenError, isNotFoundError, isRetryableError } from '#transport/failures/errors.ts';
import { momentsApi } from './api.ts';
import type { KnowledgePlacement, MomentInclude } from './calls.ts';
import type { MomentDetail } from './momentDetail.ts';
import { momentProcessingApi } from './processing/api.ts';
import type { Moment } from './records.ts';
import { withMomentTranscript } from './transcripts/withMomentTranscript.ts';

/** Why a moment could not be opened. */
export interface DetailLoadError {
  momentId: number;
  message: string;
  /** It is gone, or belongs to somebody else. */
  unavailable: boolean;
  retryable: boolean;
}

/** The moment that the user looks at. */
export interface OpenedMoment {
  currentDetail?: MomentDetail;
  /** Nothing of it can be shown yet. */
  detailLoading: boolean;
  detailLoadError?: DetailLoadError;
  detailLoadCause?: unknown;
}

interface OpenedMomentAccess {
  set: (change: Partial<OpenedMoment>) => void;
  get: () => OpenedMoment;
  /** Takes a moment that was read anew into every list and view. */
  accept: (detail: MomentDetail) => void;
  replaceMoment: (moment: Moment) => void;
  /** Shows the moment as being processed, and follows it until it is done or has failed. */
  follow: (id: number, begin?: () => Promise<unknown>) => Promise<void>;
}

async function readMoment(id: number): Promise<MomentDetail> {
  // The live summary parts are requested only if the capabilities name them. Without any
  // capabilities, the read still works with the four basic parts.
  const capabilities = await loadSummaryCapabilities();
  const includes: MomentInclude[] = ['document', 'transcript', 'recording_url', 'speaker_map'];
  if (capabilities?.live_summary_supported) includes.push('live_summary');
  if (capabilities?.live_summary_blocks_supported) includes.push('live_summary_snapshot');
  return momentsApi.getMoment(id, includes);
}

/** The document with a task as it is now. Each language keeps its own words. */
function withTask(
  document: SummaryDocument,
  templateId: string,
  { id, status }: SummaryTask,
  revision: number,
): SummaryDocument {
  // Task IDs are matched only within the to-do section whose ID is `templateId`. Only the status
  // is taken from the answer, because its wording is in one language and this also runs on the
  // translated documents.
  const sections = document.sections.map((section) =>
    section.kind === 'todo' && section.id === templateId
      ? {
          ...section,
          tasks: section.tasks.map((task) => (task.id === id ? { ...task, status } : task)),
        }
      : section,
  );
  return { ...document, revision, sections };
}

export function openedMomentActions(access: OpenedMomentAccess) {
  const { set, get, accept, replaceMoment, follow } = access;
  // The number of the latest request to open or cancel. A load that holds a lower number is out of
  // date and must not write any state.
  let opening = 0;
  const isOpen = (id: number) => get().currentDetail?.moment.id === id;

  // Leaves the loading and error fields alone, and accepts the moment only when its transcript is
  // there too, so the open view never falls back to a partial one. Failures go to the caller.
  async function refreshMoment(id: number): Promise<void> {
    accept(await withMomentTranscript(await readMoment(id)));
  }

  return {
    /** Opens a moment: first what is read fast, then its transcript. */
    async loadMoment(id: number): Promise<void> {
      const mine = ++opening;
      // Checked after each read. If moment 5 is opened as load 1 and moment 8 as load 2, the late
      // answer for 5 finds `opening` at 2 and is dropped.
      const isWanted = () => mine === opening;
      set({
        currentDetail: undefined,
        detailLoading: true,
        detailLoadError: undefined,
        detailLoadCause: undefined,
      });
      try {
        const detail = await readMoment(id);
        if (!isWanted()) return;
        // From here on `isOpen(id)` is true, which also decides how a later failure is treated.
        set({ currentDetail: { ...detail, editable_transcript: undefined }, detailLoading: false });
        const whole = await withMomentTranscript(detail);
        if (!isWanted()) return;
        accept(whole);
        const { status } = whole.moment;
        if (status === 'pending' || status === 'processing') await follow(id);
      } catch (failure) {
        // Once the detail is shown, a failure of the transcript or of `follow` must not replace it
        // with an error, so it ends here silently.
        if (!isWanted() || isOpen(id)) return;
        set({
          detailLoading: false,
          detailLoadCause: failure,
          detailLoadError: {
            momentId: id,
            message: errorMessage(failure),
            unavailable: isNotFoundError(failure) || isForbiddenError(failure),
            retryable: isRetryableError(failure),
          },
        });
      }
    },

    cancelMomentLoad(): void {
      // Raising the number makes a running load stop at its next check. A detail that is already
      // shown stays.
      opening++;
      set({ detailLoading: false });
    },

    refreshMoment,

    async updateMoment(
      id: number,
      patch: { title?: string; knowledge?: KnowledgePlacement },
    ): Promise<void> {
      replaceMoment(await momentsApi.updateMoment(id, patch));
    },

    /** Has the summary written anew from the transcript as it is now. */
    regenerateMomentSummary: (id: number, expectedTranscriptRevision: number): Promise<void> =>
      follow(id, () =>
        momentProcessingApi.regenerateMomentSummary(
          id,
          expectedTranscriptRevision,
          loadSummaryDetailLevel(),
        ),
      ),

    async updateSummaryTask(
      documentId: string,
      templateId: string,
      taskId: string,
      status: SummaryTask['status'],
      revision: number,
    ): Promise<void> {
      const { task, etag } = await summaryDocumentsApi.updateSummaryTask(
        documentId,
        templateId,
        taskId,
        { status },
        revision,
      );
      // Read after the request, so that changes made during the wait are kept.
      const detail = get().currentDetail;
      if (!detail) return;
      // Uses the service's revision if it is a higher number. With revision 7, an etag of 9 gives
      // 9, while one that isn't a number compares as false and gives 8.
      const next = Number(etag) > revision ? Number(etag) : revision + 1;
      // A document that has moved on to another revision in the meantime is left as it is, since
      // the answer belongs to the old one.
      const change = (document: SummaryDocument) =>
        document.document_id === documentId && document.revision === revision
          ? withTask(document, templateId, task, next)
          : document;
      const { summary_document, summary_documents } = detail;
      set({
        currentDetail: {
          ...detail,
          summary_document: summary_document && change(summary_document),
          summary_documents: summary_documents.map(change),
        },
      });
    },

    /** Reads the summary in the other languages that it was written in. */
    async loadSummaryTranslations(id: number): Promise<void> {
      const detail = get().currentDetail;
      const runId = detail?.moment.summary_run_id;
      // Translations that are already there are not read again.
      if (!isOpen(id) || !runId || detail?.summary_documents.length) return;
      try {
        const { output_languages: languages } = await summaryRunsApi.getSummaryRun(runId);
        if (languages.length === 0) return;
        const read = await momentsApi.getMoment(id, ['document', 'speaker_map'], languages);
        const current = get().currentDetail;
        // A summary written anew has another run ID. Both the answer and the open moment must
        // still belong to the run whose languages were read, or else translations of an old
        // summary would appear beside a new one.
        const isSame = read.moment.summary_run_id === runId;
        if (isSame && current?.moment.summary_run_id === runId)
          set({ currentDetail: { ...current, summary_documents: read.summary_documents } });
      } catch {
        // The summary stays in the language that it was written in.
      }
    },
  };
}
