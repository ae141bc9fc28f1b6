import { isRecord } from '#base/isRecord.ts';

/** A moment that the assistant is asked about. */
export interface MomentContext {
  id: number;
  title: string;
}

/** Something that the assistant is to do as soon as its page opens. */
export interface AssistantTask {
  prompt: string;
  /** What it is about. */
  moment?: MomentContext;
  /** Of the new thread. */
  title?: string;
}

export interface ArrivedTask extends AssistantTask {
  /** In milliseconds since the epoch. */
  askedAt: number;
}

/** The navigation state that hands the task to the assistant's page. */
export const createAssistantTaskState = (task: AssistantTask) => ({
  vorlaneAssistantTask: { ...task, askedAt: Date.now() },
});

const isMoment = (value: unknown): value is MomentContext =>
  isRecord(value) && Number.isSafeInteger(value.id) && typeof value.title === 'string';

/** Nothing for a navigation state without a sound task: it lasts in the history of the browser. */
export function readAssistantTaskState(state: unknown): ArrivedTask | undefined {
  const task = isRecord(state) ? state.vorlaneAssistantTask : undefined;
  if (!isRecord(task) || typeof task.prompt !== 'string' || !task.prompt.trim()) return undefined;
  const { prompt, moment } = task;
  if (moment !== undefined && !isMoment(moment)) return undefined;
  const title = typeof task.title === 'string' ? task.title.trim() : '';
  const askedAt = typeof task.askedAt === 'number' ? task.askedAt : 0;
  return { prompt, askedAt, ...(moment && { moment }), ...(title && { title }) };
}
