/*
 * Runs the onboarding demo in a browser, from the first screen to the summary. The tests act
 * through buttons and text fields as a visitor would, then look at the page, at the answers in the
 * signup store and at the requests that reached the service. Each test calls `open`, which resets
 * the service and sets English before it renders the page.
 */
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { setLanguage } from '#i18n/languages.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import OnboardingDemoPage from '../OnboardingDemoPage.tsx';
import { useDemoSignupStore } from './signupStore.ts';

/**
 * `exact` keeps "Next" from matching longer names that contain it.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name });

async function open(hash = '') {
  await service.reset();
  await setLanguage('en');
  // A test may open the page twice, so the earlier page has to go before the next one is rendered.
  undraw();
  renderElement(
    <MemoryRouter initialEntries={[`/demo/onboarding${hash}`]}>
      <ToastProvider>
        <OnboardingDemoPage />
      </ToastProvider>
    </MemoryRouter>,
  );
}

test('a visitor can go through all screens, and no answer is sent to the service', async () => {
  await open();
  // The name is still empty, so the demo stays on this screen and shows a message.
  await button('Next').click();
  await expect.element(page.getByText('Tell us what to call you')).toBeVisible();
  // The spaces are there on purpose: the summary and the stored nickname must contain "Lin"
  // without them.
  await page.getByRole('textbox').fill(' Lin ');
  await button('Next').click();

  await button('Start recording').click();
  await expect.element(button('Next')).toBeDisabled();
  // Goes back to the first screen through the progress display while the recording is still
  // running.
  await button(/^1 \/ 6/).click();
  await button('Next').click();
  // The first recording was discarded when the visitor left the screen.
  await button('Start recording').click();
  await button('Stop').click();
  await button('Next').click();
  // Leaves the summary preview, which asks for nothing.
  await button('Next').click();

  await button('Student').click();
  await button('Next').click();
  // An occupation alone isn't enough, and the message has to name the missing industry.
  await expect.element(page.getByRole('alert')).toHaveTextContent('Industry');
  await button('Manufacturing').click();
  await button('Next').click();
  await button('Films & books').click();
  await button('Next').click();
  await page.getByRole('textbox').fill('I sing');
  // Skipping must drop the text just typed, which is checked on the summary below.
  await button('Skip').click();

  await expect.element(page.getByText('Nice to meet you, Lin')).toBeVisible();
  await expect.element(page.getByText('We recognize you')).toBeVisible();
  await expect.element(page.getByText('I sing')).not.toBeInTheDocument();
  await expect
    .poll(() => useDemoSignupStore.getState().signup)
    .toEqual({
      nickname: 'Lin',
      job: 'Student',
      focus: ['Films & books'],
      hobbies: [],
    });
  // The client may report a slow page to the service.
  const sent = (await service.requests()).filter(({ path }) => !path.startsWith('/analytics/'));
  expect(sent).toEqual([]);
});

test('opens the screen that the URL names, or else the first screen', async () => {
  await open('#complete');
  await expect.element(page.getByText('Nice to meet you, 林悦')).toBeVisible();
  // The sample name is only displayed. The store keeps the empty answers.
  expect(useDemoSignupStore.getState().signup).toMatchObject({
    nickname: '',
    job: null,
    focus: [],
  });
  // An unknown name in the URL is treated like none at all.
  await open('#elsewhere');
  await expect.element(title('Hi! What should we call you?')).toBeVisible();
});

test('offers signed-in users the suggestions of the service in their language', async () => {
  const sam = { email: 'sam@example.com', password: 'sample-pass-1' };
  await useAuthStore.getState().signIn(sam);
  await open('#work');
  await expect.element(button('Researcher')).toBeVisible();
  await expect.element(button('Public sector')).toBeVisible();
  // The page stays open here, so the suggestions have to change without rendering it anew.
  await setLanguage('zh');
  await expect.element(button('研究人员')).toBeVisible();
});
