import { enumName } from '#schema/readers/enumWords.ts';
import { summaryDocumentsApi } from '#features/summary/documents/api.ts';
import { finishDocumentEditing, withDocumentLock } from '#ui/saving/documentTurns.ts';
import type { SummaryDocument, SummarySection, SummaryTask } from '#models/summary/records.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentStoreHandle } from './storeHandle.ts';

type TaskStatus = SummaryTask['status'];

/** The tasks as the service wrote them, which an edit of the section sends back. */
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

/** The next revision of a document, in which a task has changed. Each language keeps its own words. */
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
 * Changes the status of a task in the summary that is open. What somebody types there is saved first. Where another
 * window has changed the summary meanwhile, it is read anew before the second try.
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
      // Whoever had the turn before may have left a newer one.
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
