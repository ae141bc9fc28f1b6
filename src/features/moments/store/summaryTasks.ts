import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryDocument, SummarySection, SummaryTask } from '#models/summary/records.ts';
import { enumName } from '#schema/readers/enumWords.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { finishDocumentEditing, withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

type TaskStatus = SummaryTask['status'];

/** The tasks as JSON from the service. This JSON is sent back when the user edits the section. */
interface TodoJson {
  todoTemplate?: { tasks?: Record<string, unknown>[] };
}

/** Changes the status of a task in the section and in its JSON. Both list the tasks in the same order. */
function withStatus(
  section: SummarySection<'todo'>,
  taskId: string,
  status: TaskStatus,
): SummarySection<'todo'> {
  const taskIndex = section.tasks.findIndex(({ id }) => id === taskId);
  const { todoTemplate } = section.template_json as TodoJson;
  const withNewStatus = <Task extends object>(tasks: Task[], newStatus: string): Task[] =>
    tasks.map((task, index) => (index === taskIndex ? { ...task, status: newStatus } : task));
  return {
    ...section,
    tasks: withNewStatus(section.tasks, status),
    template_json: {
      ...section.template_json,
      todoTemplate: {
        ...todoTemplate,
        tasks: withNewStatus(todoTemplate?.tasks ?? [], enumName('TASK_STATUS', status)),
      },
    },
  };
}

/** Returns the next revision of a document, in which one task has a new status. */
function withTaskStatus(
  document: SummaryDocument,
  sectionId: string,
  taskId: string,
  status: TaskStatus,
  revision: number,
): SummaryDocument {
  const sections = document.sections.map((section) =>
    section.kind === 'todo' && section.id === sectionId
      ? withStatus(section, taskId, status)
      : section,
  );
  return { ...document, revision, sections };
}

/** Returns the revision from the ETag of a response. If the ETag contains none, the revision has increased by one. */
function nextRevision(etag: string, revision: number): number {
  const next = Number(etag);
  return Number.isSafeInteger(next) && next > revision ? next : revision + 1;
}

/**
 * Changes the status of a task in the open summary. After a conflict with another change, the summary is reloaded and
 * the task is changed again.
 */
export function updateSummaryTask(
  { get, set }: MomentStoreHandle,
  refreshMoment: (momentId: number) => Promise<void>,
) {
  /** Returns the open moment if it shows this summary. */
  const openMomentWith = (documentId: string): MomentDetail | undefined => {
    const { currentDetail: open } = get();
    return open?.summary_document?.document_id === documentId ? open : undefined;
  };
  const shownRevision = (documentId: string): number =>
    openMomentWith(documentId)?.summary_document?.revision ?? 0;

  return async (
    documentId: string,
    sectionId: string,
    taskId: string,
    status: TaskStatus,
    revision: number,
  ): Promise<void> => {
    /** Rejects with a conflict if the service has a newer revision of the summary than the expected one. */
    async function saveStatus(expectedRevision: number): Promise<void> {
      const { task, etag } = await summaryDocumentsApi.updateSummaryTask(
        documentId,
        sectionId,
        taskId,
        { status },
        expectedRevision,
      );
      const newRevision = nextRevision(etag, expectedRevision);
      const withSavedStatus = (document: SummaryDocument) =>
        document.document_id === documentId
          ? withTaskStatus(document, sectionId, taskId, task.status, newRevision)
          : document;
      set(({ currentDetail: detail }) => {
        const document = detail?.summary_document;
        if (document?.document_id !== documentId || document.revision !== expectedRevision)
          return {};
        return {
          currentDetail: {
            ...detail!,
            summary_document: withSavedStatus(document),
            summary_documents: detail!.summary_documents.map(withSavedStatus),
          },
        };
      });
    }

    await finishDocumentEditing(documentId);
    await withDocumentLock(documentId, async () => {
      // Another change may have been saved while this one waited for the lock, so use the newest revision.
      const expectedRevision = Math.max(revision, shownRevision(documentId));
      try {
        await saveStatus(expectedRevision);
      } catch (failure) {
        const open = openMomentWith(documentId);
        if (!open || !isStaleEditError(failure)) throw failure;
        await refreshMoment(open.moment.id);
        const newestRevision = shownRevision(documentId);
        if (newestRevision <= expectedRevision) throw failure;
        await saveStatus(newestRevision);
      }
    });
  };
}
