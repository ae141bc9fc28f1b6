/** What the assistant says by itself. */
export interface AssistantTexts {
  /** Comes before examples of what to ask for, which are in English. */
  help: string;
  noFiles: string;
  noWeb: string;
  done: string;
  proposed: string;
  remembered: string;
  /** Somebody asked for a note without words. The example is in English, as the request has to be. */
  noNote: string;
  written: (title: string) => string;
  byAssistant: string;
  /** Come before what the user's own computer has, and in place of it. */
  folderHolds: string;
  folderFound: string;
  nothing: string;
  failed: (reason: string) => string;
  /** Why something failed, by the code of the failure or by its status. */
  reasons: Record<string | number, string>;
  /** Come before quotations of conversations, and in place of them. */
  found: string;
  notFound: string;
  /** The same for what is said in one meeting. */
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
