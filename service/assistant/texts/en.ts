import type { AssistantTexts } from './texts.ts';

export const en: AssistantTexts = {
  help: 'No language model answers on this machine. It finds words in your conversations, and does what you ask for in words like these:',
  noFiles: 'Nothing on this machine looks into pictures and files.',
  noWeb: 'Nothing on this machine looks anything up on the web.',
  done: 'Done.',
  found:
    'No language model answers on this machine, but this is what your conversations have about it:',
  notFound:
    'No language model answers on this machine, and none of the conversations that were searched has these words.',
  said: 'No language model answers on this machine, but this was said:',
  notSaid:
    'No language model answers on this machine, and nobody has said these words in this session yet.',

  weeklyReport: 'Weekly report',
  weeklyReportIsWritten: 'Here is what your recordings and to-dos have of the last seven days.',
  talks: 'Talked about',
  noTalks: 'Nothing was recorded this week.',
  doneTodos: 'Done',
  noDoneTodos: 'No to-do was completed this week.',
  stillOpen: 'Still open',
  noOpenTodos: 'No to-do is open.',
  today: 'Today',
  nothingToday: 'No appointment is planned today.',
  todos: 'To do',
  noAppointment: 'No appointment is planned.',

  noMeeting: 'No meeting has a summary yet.',
  nothingOpen: (meeting) => `“${meeting}” has left nothing open.`,
  open: (meeting) => `“${meeting}” has left this open for the next agenda:`,
  thanks: (meeting) => `Thank you for “${meeting}”.`,
  next: 'What comes next:',
  slides: (meeting) => `Slides: ${meeting}`,
  slidesAreWritten: (title) => `I have written “${title}”. Each heading begins a slide.`,
  nothingToDo: (meeting) => `“${meeting}” has left nothing to do.`,
  allListed: (meeting) => `All that “${meeting}” has left to do is on your list already.`,
  toDo: (meeting) => `“${meeting}” has left this to do. Nothing is added before you say yes.`,
};
