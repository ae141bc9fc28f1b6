/*
 * Holds the assistant's answers, headings and error reasons in Spanish, under the same keys as the
 * other languages. The user is addressed as “tú” throughout. The sample request in `noNote` stays
 * in English, in line with `help`, which says that requests are made in English.
 */
import type { AssistantTexts } from './texts.ts';

export const es: AssistantTexts = {
  help: 'Ningún modelo de lenguaje responde en este equipo. El asistente encuentra palabras en tus conversaciones y hace lo que le pides en inglés, por ejemplo:',
  noFiles: 'Nada en este equipo puede leer imágenes ni archivos.',
  noWeb: 'Nada en este equipo busca en la web.',
  done: 'Hecho.',
  proposed: 'Esto es lo que haría. No se cambia nada hasta que digas que sí.',
  remembered: 'Lo recordaré.',
  noNote:
    'Escribe también qué debe decir la nota, por ejemplo: “Save as a note: the lathe needs two people”.',
  // Spanish guillemets enclose the title without spaces. The title arrives already translated
  // where it comes from `weeklyReport` or `slides`.
  written: (title) => `He escrito «${title}». Aquí puedes leerlo y modificarlo.`,
  byAssistant: 'Escrito por el asistente.',
  folderHolds: 'Tu carpeta contiene:',
  folderFound: 'En tu carpeta he encontrado:',
  nothing: 'Nada.',
  // The reason follows a colon and gets its full stop here, so it starts small and ends bare:
  // `PROJECT_SCRIPT_FAILED` gives “No ha funcionado: el script ha fallado.”
  failed: (reason) => `No ha funcionado: ${reason}.`,
  reasons: {
    USER_TODO_ETAG_MISMATCH: 'se ha modificado entretanto',
    404: 'ya no existe',
    PROJECT_PERMISSION_DENIED: 'tu función en el proyecto no lo permite',
    PROJECT_FILE_NOT_SHARED: 'este archivo no sale de tu ordenador',
    PROJECT_SCRIPTS_DISABLED: 'el proyecto no permite ejecutar scripts',
    PROJECT_SCRIPT_FAILED: 'el script ha fallado',
    PROJECT_DEVICE_UNAVAILABLE: 'tu ordenador no está conectado',
    PROJECT_FILE_EXISTS: 'ya hay un archivo con este nombre',
    PROJECT_FILE_NOT_FOUND: 'ese archivo no está en tu ordenador',
  },
  found:
    'Ningún modelo de lenguaje responde en este equipo, pero esto es lo que dicen tus conversaciones:',
  notFound:
    'Ningún modelo de lenguaje responde en este equipo, y estas palabras no aparecen en ninguna de las conversaciones consultadas.',
  said: 'Ningún modelo de lenguaje responde en este equipo, pero se ha dicho esto:',
  notSaid:
    'Ningún modelo de lenguaje responde en este equipo, y nadie ha dicho aún estas palabras en esta sesión.',

  weeklyReport: 'Informe semanal',
  talks: 'Temas tratados',
  doneTodos: 'Hecho',
  stillOpen: 'Pendiente',
  today: 'Hoy',
  todos: 'Tareas',
  noAppointment: 'No hay ninguna cita prevista.',

  noMeeting: 'Ninguna reunión tiene todavía un resumen.',
  // Only the label is translated. The meeting keeps the title it has, in whatever language that
  // is.
  slides: (meeting) => `Diapositivas: ${meeting}`,
  // The answer when each open task of the meeting is a to-do already, or when there is no open
  // task.
  nothingToDo: (meeting) => `«${meeting}» no tiene nada que añadir a tus tareas.`,
  // “Estas tareas” refers to the list of proposals that accompanies the answer.
  toDo: (meeting) =>
    `«${meeting}» ha dejado estas tareas. No se añade nada hasta que digas que sí.`,
};
