/*
 * Renders a small component in a browser and checks that its texts follow the language, whether
 * the change comes from this window, from tables that arrive late or from another window.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import { setLanguage } from './languages.ts';
import { applySkinCopy, shownTexts } from './tables.ts';
import { Trans } from './Trans.tsx';
import { useTranslation } from './texts.ts';

function Screen() {
  const { t, language } = useTranslation();
  return (
    <>
      <p>{`${language}: ${t('common.cancel')}`}</p>
      <Trans
        i18nKey="common.retry"
        values={{ name: '<b>new</b> rules' }}
        components={{ terms: <a href="/terms">.</a> }}
      />
    </>
  );
}

test('a text follows the language, and only its own tags become elements, not those in its values', async () => {
  await setLanguage('en');
  applySkinCopy({ en: { common: { retry: 'Read <terms>the {{name}}</terms> first' } } });
  renderElement(<Screen />);
  await expect.element(page.getByText('en: Cancel')).toBeVisible();
  // The tags in the value stay in the link as characters. If they were parsed, its text would be
  // "the new rules".
  await expect.element(page.getByRole('link')).toHaveTextContent('the <b>new</b> rules');

  await setLanguage('ko');
  await expect.element(page.getByText('ko: 취소')).toBeVisible();
});

test('texts that are missing at first appear when they have loaded', async () => {
  const loading = setLanguage('ja');
  // The language is set by hand while `loading` is still pending, so that the first render finds
  // no Japanese texts.
  shownTexts.setState({ language: 'ja' });
  renderElement(<Screen />);
  expect(page.getByText('ja: キャンセル').query()).toBeNull();
  await loading;
  await expect.element(page.getByText('ja: キャンセル')).toBeVisible();
});

test('a language chosen in one window reaches the others', async () => {
  renderElement(<Screen />);
  // An empty iframe shares `localStorage` with this page, but is a window of its own. Browsers
  // send the storage event only to windows other than the one that wrote.
  const otherWindow = document.body.appendChild(document.createElement('iframe')).contentWindow!;
  otherWindow.localStorage.setItem('vorlane.lang', 'fr');
  await expect.element(page.getByText('fr: Annuler')).toBeVisible();
});
