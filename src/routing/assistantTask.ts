import { isRecord } from '#base/isRecord.ts';

/** The moment that a question to the assistant is about. */
export interface MomentContext {
  id: number;
  title: string;
}

/** A question that the assistant answers as soon as its page opens. */
export interface AssistantTask {
  prompt: string;
  moment?: MomentContext;
  /** The title of the new thread. */
  title?: string;
}

export interface ArrivedTask extends AssistantTask {
  /** In milliseconds since 1970. */
  askedAt: number;
}

/** Returns the navigation state that carries the task to the assistant's page. */
export const createAssistantTaskState = (task: AssistantTask) => ({
  vorlaneAssistantTask: { ...task, askedAt: Date.now() },
});

const isMoment = (value: unknown): value is MomentContext =>
  isRecord(value) && Number.isSafeInteger(value.id) && typeof value.title === 'string';

/**
 * Returns the task in a navigation state, or undefined if there is no valid task. An older version of the client may
 * have stored the state.
 */
export function readAssistantTaskState(state: unknown): ArrivedTask | undefined {
  const task = isRecord(state) ? state.vorlaneAssistantTask : undefined;
  if (!isRecord(task) || typeof task.prompt !== 'string' || !task.prompt.trim()) return undefined;
  const { prompt, moment } = task;
  if (moment !== undefined && !isMoment(moment)) return undefined;
  const title = typeof task.title === 'string' ? task.title.trim() : '';
  const askedAt = typeof task.askedAt === 'number' ? task.askedAt : 0;
  return { prompt, askedAt, ...(moment && { moment }), ...(title && { title }) };
}
