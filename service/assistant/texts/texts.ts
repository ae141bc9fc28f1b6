/** Fixed texts in the assistant's answers. */
export interface AssistantTexts {
  /**
   * Introduces examples of requests. The examples are in English, because the assistant understands such requests only
   * in English.
   */
  help: string;
  noFiles: string;
  noWeb: string;
  done: string;
  proposed: string;
  remembered: string;
  /**
   * Answer when the user wants to save a note but gives no text. Contains an English example, because such requests are
   * understood only in English.
   */
  noNote: string;
  written: (title: string) => string;
  byAssistant: string;
  /**
   * `folderHolds` introduces a file from the user's computer, `folderFound` introduces search results. `nothing` stands
   * in place of an empty result.
   */
  folderHolds: string;
  folderFound: string;
  nothing: string;
  failed: (reason: string) => string;
  /** Reasons for failures, by error code or HTTP status. */
  reasons: Record<string | number, string>;
  /** Introduces quotes from conversations. `notFound` is the answer if there are no quotes. */
  found: string;
  notFound: string;
  /** Introduces quotes from a single meeting. `notSaid` is the answer if there are no quotes. */
  said: string;
  notSaid: string;

  weeklyReport: string;
  talks: string;
  doneTodos: string;
  stillOpen: string;
  today: string;
  todos: string;
  noAppointment: string;

  noMeeting: string;
  slides: (meeting: string) => string;
  nothingToDo: (meeting: string) => string;
  toDo: (meeting: string) => string;
}
