/*
 * Holds the assistant's answers, headings and error reasons in French, under the same keys as the
 * other languages. The user is addressed as “vous”, which new texts have to keep up. The sample
 * request in `noNote` remains English, because `help` tells the user to ask in English.
 */
import type { AssistantTexts } from './texts.ts';

export const fr: AssistantTexts = {
  help: 'Aucun modèle de langage ne répond sur cet ordinateur. L’assistant retrouve des mots dans vos conversations, et fait ce que vous lui demandez en anglais, par exemple :',
  noFiles: 'Rien sur cet ordinateur ne sait lire les images et les fichiers.',
  noWeb: 'Rien sur cet ordinateur ne fait de recherches sur le web.',
  done: 'C’est fait.',
  proposed: 'Voici ce que je ferais. Rien ne change sans votre accord.',
  remembered: 'C’est noté, je m’en souviendrai.',
  noNote:
    'Écrivez aussi ce que la note doit dire, par exemple : “Save as a note: the lathe needs two people”.',
  // French sets a space inside the guillemets and before a colon, unlike the Spanish and English
  // texts.
  written: (title) => `J’ai rédigé « ${title} ». Vous pouvez le lire et le modifier ici.`,
  byAssistant: 'Rédigé par l’assistant.',
  folderHolds: 'Votre dossier contient :',
  folderFound: 'Voici ce que j’ai trouvé dans votre dossier :',
  nothing: 'Rien.',
  // Each reason has to be a full clause with its own subject, since nothing but a colon comes
  // before it. That is why 404 says “cet élément n’existe plus”, which yields “Cela n’a pas
  // fonctionné : cet élément n’existe plus.”
  failed: (reason) => `Cela n’a pas fonctionné : ${reason}.`,
  reasons: {
    USER_TODO_ETAG_MISMATCH: 'cet élément a été modifié entre-temps',
    404: 'cet élément n’existe plus',
    PROJECT_PERMISSION_DENIED: 'votre rôle dans le projet ne le permet pas',
    PROJECT_FILE_NOT_SHARED: 'ce fichier reste sur votre ordinateur',
    PROJECT_SCRIPTS_DISABLED: 'le projet n’autorise aucun script',
    PROJECT_SCRIPT_FAILED: 'le script a échoué',
    PROJECT_DEVICE_UNAVAILABLE: 'votre ordinateur n’est pas connecté',
    PROJECT_FILE_EXISTS: 'un fichier porte déjà ce nom',
    PROJECT_FILE_NOT_FOUND: 'ce fichier n’est pas sur votre ordinateur',
  },
  found:
    'Aucun modèle de langage ne répond sur cet ordinateur, mais voici ce qu’en disent vos conversations :',
  notFound:
    'Aucun modèle de langage ne répond sur cet ordinateur, et ces mots ne figurent dans aucune des conversations parcourues.',
  said: 'Aucun modèle de langage ne répond sur cet ordinateur, mais voici ce qui a été dit :',
  notSaid:
    'Aucun modèle de langage ne répond sur cet ordinateur, et personne n’a encore prononcé ces mots dans cette session.',

  weeklyReport: 'Bilan de la semaine',
  talks: 'Sujets abordés',
  doneTodos: 'Fait',
  stillOpen: 'En suspens',
  today: 'Aujourd’hui',
  todos: 'À faire',
  noAppointment: 'Aucun rendez-vous n’est prévu.',

  noMeeting: 'Aucune réunion n’a encore de résumé.',
  // Used as a document title, so it has no full stop.
  slides: (meeting) => `Présentation : ${meeting}`,
  // The title is the subject of the sentence, and the verb stays in the singular whatever the
  // title is.
  nothingToDo: (meeting) => `« ${meeting} » n’a rien à ajouter à vos tâches.`,
  // Introduces the proposed to-dos and says that they still need the user's consent.
  toDo: (meeting) =>
    `Voici les tâches issues de « ${meeting} ». Rien n’est ajouté sans votre accord.`,
};
