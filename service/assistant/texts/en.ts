/*
 * Holds the assistant's English answers, headings and error reasons. Plain strings are used as
 * they are, and functions put a title or reason into a sentence. `assistantTexts` gathers this
 * object with those of the other languages, and code picks one by language code.
 */
import type { AssistantTexts } from './texts.ts';

/**
 * The keys are shared by all languages, so a new text needs an entry in each of them.
 */
export const en: AssistantTexts = {
  help: 'No language model answers on this machine. It finds words in your conversations, and does what you ask for in words like these:',
  noFiles: 'Nothing on this machine looks into pictures and files.',
  noWeb: 'Nothing on this machine looks anything up on the web.',
  done: 'Done.',
  proposed: 'Here is what I would do. Nothing changes before you say yes.',
  remembered: 'I will remember that.',
  noNote: 'Write what the note should say, too: “Save as a note: the lathe needs two people”.',
  written: (title) => `I have written “${title}”. You can read and change it here.`,
  byAssistant: 'Written by the assistant.',
  folderHolds: 'Your folder holds:',
  folderFound: 'In your folder I found:',
  nothing: 'Nothing.',
  // Adds the full stop itself, so the reasons below are clauses with a small first letter and no
  // stop: 404 gives “That did not work: it is no longer there.”
  failed: (reason) => `That did not work: ${reason}.`,
  reasons: {
    USER_TODO_ETAG_MISMATCH: 'it was changed meanwhile',
    404: 'it is no longer there',
    PROJECT_PERMISSION_DENIED: 'your role in the project does not allow it',
    PROJECT_FILE_NOT_SHARED: 'this file stays on your computer',
    PROJECT_SCRIPTS_DISABLED: 'the project allows no scripts',
    PROJECT_SCRIPT_FAILED: 'the script has failed',
    PROJECT_DEVICE_UNAVAILABLE: 'your computer is not connected',
    PROJECT_FILE_EXISTS: 'there is a file with this name already',
    PROJECT_FILE_NOT_FOUND: 'your computer has no such file',
  },
  found:
    'No language model answers on this machine, but this is what your conversations have about it:',
  notFound:
    'No language model answers on this machine, and none of the conversations that were searched has these words.',
  said: 'No language model answers on this machine, but this was said:',
  notSaid:
    'No language model answers on this machine, and nobody has said these words in this session yet.',

  weeklyReport: 'Weekly report',
  talks: 'Talked about',
  doneTodos: 'Done',
  stillOpen: 'Still open',
  today: 'Today',
  todos: 'To do',
  noAppointment: 'No appointment is planned.',

  noMeeting: 'No meeting has a summary yet.',
  // Becomes the title of the document, and `written` then quotes it.
  slides: (meeting) => `Slides: ${meeting}`,
  nothingToDo: (meeting) => `“${meeting}” has nothing to add to your to-dos.`,
  // Goes out together with the proposed to-dos, which wait for the user's approval.
  toDo: (meeting) => `“${meeting}” has left this to do. Nothing is added before you say yes.`,
};
