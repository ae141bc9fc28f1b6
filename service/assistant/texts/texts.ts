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
  weeklyReportIsWritten: string;
  talks: string;
  noTalks: string;
  doneTodos: string;
  noDoneTodos: string;
  stillOpen: string;
  noOpenTodos: string;
  today: string;
  nothingToday: string;
  todos: string;
  noAppointment: string;

  noMeeting: string;
  nothingOpen: (meeting: string) => string;
  open: (meeting: string) => string;
  thanks: (meeting: string) => string;
  next: string;
  slides: (meeting: string) => string;
  slidesAreWritten: (title: string) => string;
  nothingToDo: (meeting: string) => string;
  allListed: (meeting: string) => string;
  toDo: (meeting: string) => string;
}
