/*
 * Holds the English privacy policy and terms as data, with the body of each section written in
 * JSX. The elements are created once, when the module loads, but `ContactLink`, `Explained` and
 * the links run only when a page renders them. `Link` comes from react-router and needs a router
 * above it at that point. The address and the routes are not spelled out in the text: they come
 * from `legalMeta`, by way of `ContactLink`, and from `appRoutes`, so a change there reaches the
 * sentences without an edit here.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { ContactLink } from '../ContactLink.tsx';
import { Explained } from '../Explained.tsx';
import type { LegalDocuments } from '../legalDocument.ts';

/**
 * Each `id` is a URL anchor shared with the other languages, so renaming one here means renaming
 * it there, and breaks links that already point to it. No `id` occurs twice across the two
 * documents. The first column of `Explained` also serves as the React key, so terms in one table
 * must differ. JSX drops a line break next to a tag together with its indentation; the `{' '}`
 * before a link keeps the space, and without it “in the” and “settings” would run together. The
 * last section of the terms mentions a date, which is kept in `legalMeta.effectiveDate`, not in
 * the text.
 */
export const en: LegalDocuments = {
  privacy: {
    title: 'Privacy Policy',
    summary: 'What Vorlane keeps about you, what for, and how you get rid of it.',
    sections: [
      {
        id: 'what-we-keep',
        title: 'What we keep',
        content: (
          <Explained
            rows={[
              [
                'Your account',
                'Your name and picture, and what you sign in with: an email address, a phone number, WeChat or Apple.',
              ],
              [
                'Your conversations',
                'Recordings, their transcripts and summaries, and the files and notes that you add.',
              ],
              [
                'Voiceprints',
                'Short samples of a voice, by which Vorlane tells who is speaking: yours if you create one, and those of people whom you name in “Who spoke?”, unless you untick the box there.',
              ],
              [
                'Your profile',
                'What you say about your work and your interests, and what Vorlane gathers about them from your conversations.',
              ],
              [
                'Use and device',
                'Which features are used and how fast they respond, errors, the version of Vorlane and the kind of device. If a correction of a transcript can’t be saved, its words, too.',
              ],
            ]}
          />
        ),
      },
      {
        id: 'what-for',
        title: 'What we use it for',
        content: (
          <>
            <p>
              To record, transcribe and sum up your conversations, to answer your questions about
              them, to keep your account safe, and to find and fix problems.
            </p>
            <p>We show no advertising and sell no data.</p>
          </>
        ),
      },
      {
        id: 'who-sees-it',
        title: 'Who sees it',
        content: (
          <ul>
            <li>You.</li>
            <li>
              The people you let in: through a shared link, a project or a meeting. Whoever has a
              shared link can open what it leads to until you withdraw it.
            </li>
            <li>Services that you connect to Vorlane. They receive what you send there.</li>
            <li>Administrators of Vorlane who may open accounts. They see what you see.</li>
            <li>
              Those who run technology for us. They may use your data for that and nothing else.
            </li>
          </ul>
        ),
      },
      {
        id: 'on-your-device',
        title: 'On your device',
        content: (
          <p>
            Your browser or app remembers that you are signed in and how you have set up Vorlane. It
            also holds recordings until they are uploaded, and what you have written but not sent
            until you sign out or stay away for a month. If you clear its data before that, both are
            lost. The desktop app keeps recordings in a folder, also after they are uploaded and you
            have signed out.
          </p>
        ),
      },
      {
        id: 'how-long',
        title: 'How long we keep it',
        content: (
          <p>
            Until you delete it, or your account. With the account, everything in it is deleted.
            What you have written for your whole organization stays, and so do your files in other
            people’s projects.
          </p>
        ),
      },
      {
        id: 'your-choices',
        title: 'What you can do',
        content: (
          <p>
            You can see, correct and delete your data in Vorlane; the account itself is in the{' '}
            <Link to={appRoutes.settingsAccount}>settings</Link>. If you want a copy of your data,
            or something that you can’t do there, write to <ContactLink />.
          </p>
        ),
      },
    ],
  },
  terms: {
    title: 'Terms of Service',
    summary: 'The rules for using Vorlane. By using it, you agree to them.',
    sections: [
      {
        id: 'the-service',
        title: 'What Vorlane does',
        content: (
          <p>
            Vorlane records conversations, writes them down and sums them up. Transcripts, summaries
            and answers are made by machines and can be wrong. Check what matters before you rely on
            it.
          </p>
        ),
      },
      {
        id: 'your-account',
        title: 'Your account',
        content: (
          <ul>
            <li>Keep your password and your sign-in codes to yourself.</li>
            <li>If somebody else gets into your account, change the password and tell us.</li>
            <li>
              You can delete your account at any time in the{' '}
              <Link to={appRoutes.settingsAccount}>settings</Link>.
            </li>
          </ul>
        ),
      },
      {
        id: 'your-content',
        title: 'Your content',
        content: (
          <p>
            What you record and write stays yours. You allow us to store and process it as far as
            the service needs it. The <PublicLink to={appRoutes.privacy}>privacy policy</PublicLink>{' '}
            says how.
          </p>
        ),
      },
      {
        id: 'recording-others',
        title: 'Recording other people',
        content: (
          <p>
            Ask everyone before you record. In many places, recording without consent is against the
            law, and whoever records is responsible for it.
          </p>
        ),
      },
      {
        id: 'fair-use',
        title: 'What is not allowed',
        content: (
          <ul>
            <li>Breaking the law or violating the rights of others with Vorlane.</li>
            <li>Getting into accounts or data that are not yours.</li>
            <li>Disrupting the service or getting around its limits.</li>
          </ul>
        ),
      },
      {
        id: 'availability',
        title: 'Changes and interruptions',
        content: (
          <p>
            Vorlane keeps changing, and features may come and go. We do our best to keep it running,
            but can’t promise that it never fails. Keep a copy of anything you can’t do without.
          </p>
        ),
      },
      {
        id: 'ending',
        title: 'When it ends',
        content: (
          <p>
            You can stop at any time. If someone seriously breaks these rules, we may close their
            account, and we tell them why.
          </p>
        ),
      },
      {
        id: 'these-terms',
        title: 'About these terms',
        content: (
          <p>
            When they change, the new version appears here with its date. Nothing in them takes away
            rights that the law gives you. Questions? Write to <ContactLink />.
          </p>
        ),
      },
    ],
  },
};
