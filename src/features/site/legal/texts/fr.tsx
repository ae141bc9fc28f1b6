/*
 * Holds the French privacy policy and terms as one typed object, which `legalDocuments` files
 * under the code `fr`. Titles and summaries are plain strings, while section bodies are React
 * nodes, so that they can contain lists, tables and links. Those nodes are built when the module
 * loads and do not depend on the current language or on any other state. The contact address and
 * the paths come from shared modules, which keeps them the same in each translation. A section
 * left without a title or content fails to compile, but a section missing from the list does not.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { ContactLink } from '../ContactLink.tsx';
import { Explained } from '../Explained.tsx';
import type { LegalDocuments } from '../legalDocument.ts';

/**
 * Apostrophes in the strings are typographic, as in “l’effacer”; a straight one would end a
 * single-quoted string and would have to be escaped. Inside a paragraph, a line break between
 * words turns into one space, so text can be wrapped freely there. Next to a tag the break
 * vanishes, which is why “Écrivez à” is followed by `{' '}` before `ContactLink`, while “dans les”
 * shares a line with its link and needs none. The reader is addressed as “vous” throughout. As in
 * the other languages, `id` is not translated, and the terms in the `Explained` table must differ
 * from each other.
 */
export const fr: LegalDocuments = {
  privacy: {
    title: 'Politique de confidentialité',
    summary: 'Ce que Vorlane conserve à votre sujet, pourquoi, et comment l’effacer.',
    sections: [
      {
        id: 'what-we-keep',
        title: 'Ce que nous conservons',
        content: (
          <Explained
            rows={[
              [
                'Votre compte',
                'Votre nom et votre photo, et ce qui vous sert à vous connecter : une adresse e-mail, un numéro de téléphone, WeChat ou Apple.',
              ],
              [
                'Vos conversations',
                'Les enregistrements, leurs transcriptions et leurs résumés, ainsi que les fichiers et les notes que vous ajoutez.',
              ],
              [
                'Empreintes vocales',
                'De courts extraits d’une voix, grâce auxquels Vorlane reconnaît qui parle : la vôtre si vous en créez une, et celles des personnes que vous nommez dans « Qui a parlé ? », sauf si vous y décochez la case.',
              ],
              [
                'Votre profil',
                'Ce que vous dites de votre travail et de vos centres d’intérêt, et ce que Vorlane en retient de vos conversations.',
              ],
              [
                'Utilisation et appareil',
                'Les fonctions utilisées et leur rapidité, les erreurs, la version de Vorlane et le type d’appareil. Si une correction de transcription ne peut pas être enregistrée, ses mots aussi.',
              ],
            ]}
          />
        ),
      },
      {
        id: 'what-for',
        title: 'À quoi cela sert',
        content: (
          <>
            <p>
              À enregistrer, transcrire et résumer vos conversations, à répondre à vos questions à
              leur sujet, à protéger votre compte, et à trouver et corriger les problèmes.
            </p>
            <p>Nous n’affichons pas de publicité et ne vendons aucune donnée.</p>
          </>
        ),
      },
      {
        id: 'who-sees-it',
        title: 'Qui y a accès',
        content: (
          <ul>
            <li>Vous.</li>
            <li>
              Les personnes que vous invitez, par un lien de partage, un projet ou une réunion.
              Quiconque possède un lien de partage peut en ouvrir le contenu tant que vous ne l’avez
              pas retiré.
            </li>
            <li>Les services que vous reliez à Vorlane. Ils reçoivent ce que vous leur envoyez.</li>
            <li>
              Les administrateurs de Vorlane autorisés à ouvrir les comptes. Ils voient ce que vous
              voyez.
            </li>
            <li>
              Ceux qui assurent la technique pour nous. Ils ne peuvent utiliser vos données que pour
              cela.
            </li>
          </ul>
        ),
      },
      {
        id: 'on-your-device',
        title: 'Sur votre appareil',
        content: (
          <p>
            Votre navigateur ou l’application retient votre connexion et vos réglages de Vorlane.
            Les enregistrements y restent aussi jusqu’à leur envoi, et ce que vous avez écrit sans
            l’envoyer jusqu’à votre déconnexion ou un mois sans visite. Si vous effacez ces données
            avant, tout cela est perdu. L’application de bureau garde les enregistrements dans un
            dossier, même après leur envoi et votre déconnexion.
          </p>
        ),
      },
      {
        id: 'how-long',
        title: 'Combien de temps',
        content: (
          <p>
            Jusqu’à ce que vous les supprimiez, ou que vous supprimiez votre compte. Tout ce qu’il
            contient disparaît avec lui. Ce que vous avez écrit pour toute votre organisation est
            conservé, tout comme vos fichiers dans les projets d’autres personnes.
          </p>
        ),
      },
      {
        id: 'your-choices',
        title: 'Ce que vous pouvez faire',
        content: (
          <p>
            Vous pouvez consulter, corriger et supprimer vos données dans Vorlane ; le compte
            lui-même se gère dans les <Link to={appRoutes.settingsAccount}>réglages</Link>. Pour
            obtenir une copie de vos données, ou pour tout ce que vous ne pouvez pas y faire,
            écrivez à <ContactLink />.
          </p>
        ),
      },
    ],
  },
  terms: {
    title: 'Conditions d’utilisation',
    summary: 'Les règles à suivre pour utiliser Vorlane. En l’utilisant, vous les acceptez.',
    sections: [
      {
        id: 'the-service',
        title: 'Ce que fait Vorlane',
        content: (
          <p>
            Vorlane enregistre des conversations, les met par écrit et les résume. Les
            transcriptions, les résumés et les réponses sont produits par des machines et peuvent
            contenir des erreurs. Vérifiez ce qui compte avant de vous y fier.
          </p>
        ),
      },
      {
        id: 'your-account',
        title: 'Votre compte',
        content: (
          <ul>
            <li>Gardez pour vous votre mot de passe et vos codes de connexion.</li>
            <li>Si quelqu’un accède à votre compte, changez le mot de passe et prévenez-nous.</li>
            <li>
              Vous pouvez supprimer votre compte à tout moment dans les{' '}
              <Link to={appRoutes.settingsAccount}>réglages</Link>.
            </li>
          </ul>
        ),
      },
      {
        id: 'your-content',
        title: 'Vos contenus',
        content: (
          <p>
            Ce que vous enregistrez et écrivez reste à vous. Vous nous autorisez à le conserver et à
            le traiter dans la mesure où le service en a besoin. La{' '}
            <PublicLink to={appRoutes.privacy}>politique de confidentialité</PublicLink> explique
            comment.
          </p>
        ),
      },
      {
        id: 'recording-others',
        title: 'Enregistrer d’autres personnes',
        content: (
          <p>
            Demandez l’accord de chacun avant d’enregistrer. Dans de nombreux pays, enregistrer sans
            consentement est interdit, et c’est la personne qui enregistre qui en répond.
          </p>
        ),
      },
      {
        id: 'fair-use',
        title: 'Ce qui n’est pas permis',
        content: (
          <ul>
            <li>Enfreindre la loi ou les droits d’autrui avec Vorlane.</li>
            <li>Accéder à des comptes ou à des données qui ne sont pas les vôtres.</li>
            <li>Perturber le service ou contourner ses limites.</li>
          </ul>
        ),
      },
      {
        id: 'availability',
        title: 'Changements et interruptions',
        content: (
          <p>
            Vorlane évolue sans cesse, et des fonctions peuvent apparaître ou disparaître. Nous
            faisons de notre mieux pour qu’il fonctionne, sans pouvoir promettre qu’il ne tombera
            jamais en panne. Gardez une copie de ce que vous ne pouvez pas perdre.
          </p>
        ),
      },
      {
        id: 'ending',
        title: 'Quand cela prend fin',
        content: (
          <p>
            Vous pouvez arrêter à tout moment. Si quelqu’un enfreint gravement ces règles, nous
            pouvons fermer son compte, en lui disant pourquoi.
          </p>
        ),
      },
      {
        id: 'these-terms',
        title: 'À propos de ces conditions',
        content: (
          <p>
            Quand elles changent, la nouvelle version paraît ici avec sa date. Rien de ce qu’elles
            contiennent ne réduit les droits que la loi vous donne. Une question ? Écrivez à{' '}
            <ContactLink />.
          </p>
        ),
      },
    ],
  },
};
