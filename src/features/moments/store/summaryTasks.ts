import { enumName } from '#schema/readers/enumWords.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import { finishDocumentEditing, withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument, SummarySection, SummaryTask } from '#models/summary/records.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

type TaskStatus = SummaryTask['status'];

/** The tasks as JSON from the service. This JSON is sent back when the user edits the section. */
interface TodoJson {
  todoTemplate?: { tasks?: Record<string, unknown>[] };
}

function withStatus(
  section: SummarySection<'todo'>,
  taskId: string,
  status: TaskStatus,
): SummarySection<'todo'> {
  const place = section.tasks.findIndex(({ id }) => id === taskId);
  const { todoTemplate } = section.template_json as TodoJson;
  const change = <Task extends object>(tasks: Task[], value: string): Task[] =>
    tasks.map((task, index) => (index === place ? { ...task, status: value } : task));
  return {
    ...section,
    tasks: change(section.tasks, status),
    template_json: {
      ...section.template_json,
      todoTemplate: {
        ...todoTemplate,
        tasks: change(todoTemplate?.tasks ?? [], enumName('TASK_STATUS', status)),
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

function nextRevision(etag: string, revision: number): number {
  const told = Number(etag);
  return Number.isSafeInteger(told) && told > revision ? told : revision + 1;
}

/**
 * Changes the status of a task in the open summary. After a conflict with another change, the summary is reloaded and
 * the task is changed again.
 */
export function updateSummaryTask(
  { get, set }: MomentStoreHandle,
  refreshMoment: (momentId: number) => Promise<void>,
) {
  const openWith = (documentId: string): MomentDetail | undefined => {
    const { currentDetail: open } = get();
    return open?.summary_document?.document_id === documentId ? open : undefined;
  };
  const shownRevision = (documentId: string): number =>
    openWith(documentId)?.summary_document?.revision ?? 0;

  return async (
    documentId: string,
    sectionId: string,
    taskId: string,
    status: TaskStatus,
    revision: number,
  ): Promise<void> => {
    async function change(expected: number): Promise<void> {
      const { task, etag } = await summaryDocumentsApi.updateSummaryTask(
        documentId,
        sectionId,
        taskId,
        { status },
        expected,
      );
      const next = nextRevision(etag, expected);
      const ticked = (document: SummaryDocument) =>
        document.document_id === documentId
          ? withTaskStatus(document, sectionId, taskId, task.status, next)
          : document;
      set(({ currentDetail: detail }) => {
        const document = detail?.summary_document;
        if (document?.document_id !== documentId || document.revision !== expected) return {};
        return {
          currentDetail: {
            ...detail!,
            summary_document: ticked(document),
            summary_documents: detail!.summary_documents.map(ticked),
          },
        };
      });
    }

    await finishDocumentEditing(documentId);
    await withDocumentLock(documentId, async () => {
      // Another change may have been saved while this one waited for the lock, so use the newest revision.
      const expected = Math.max(revision, shownRevision(documentId));
      try {
        await change(expected);
      } catch (failure) {
        const open = openWith(documentId);
        if (!open || !isStaleEditError(failure)) throw failure;
        await refreshMoment(open.moment.id);
        const newest = shownRevision(documentId);
        if (newest <= expected) throw failure;
        await change(newest);
      }
    });
  };
}
