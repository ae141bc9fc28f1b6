/** What the assistant says by itself. What people ask for in English alone is answered in English. */
export interface AssistantTexts {
  /** Comes before examples of what to ask for, which are in English. */
  help: string;
  noFiles: string;
  noWeb: string;
  done: string;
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
