/** A moment that a turn refers to. */
export interface MomentContext {
  id: number;
  title: string;
}

/** Something that the assistant is to do as soon as its page opens. */
export interface AssistantTask {
  prompt: string;
  /** The moment that it is about. */
  moment?: MomentContext;
  /** Of the new thread. */
  title?: string;
}

/** The navigation state that hands the task to the assistant's page. */
export const createAssistantTaskState = (task: AssistantTask) => ({ vorlaneAssistantTask: task });
