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

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const title = (name: string) => page.getByRole('heading', { level: 1, name });

async function open(hash = '') {
  await service.reset();
  await setLanguage('en');
  undraw();
  renderElement(
    <MemoryRouter initialEntries={[`/demo/onboarding${hash}`]}>
      <ToastProvider>
        <OnboardingDemoPage />
      </ToastProvider>
    </MemoryRouter>,
  );
}

test('a visitor passes all screens, each with its answer, and nothing of it leaves the page', async () => {
  await open();
  await button('Next').click();
  await expect.element(page.getByText('Tell us what to call you')).toBeVisible();
  await page.getByRole('textbox').fill(' Lin ');
  await button('Next').click();

  await button('Start recording').click();
  await expect.element(button('Next')).toBeDisabled();
  await button(/^1 \/ 6/).click();
  await button('Next').click();
  // The recording had no end.
  await button('Start recording').click();
  await button('Stop').click();
  await button('Next').click();
  await button('Next').click();

  await button('Student').click();
  await button('Next').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Industry');
  await button('Manufacturing').click();
  await button('Next').click();
  await button('Films & books').click();
  await button('Next').click();
  await page.getByRole('textbox').fill('I sing');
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
  // A slow page may be reported as such.
  const sent = (await service.requests()).filter(({ path }) => !path.startsWith('/analytics/'));
  expect(sent).toEqual([]);
});

test('the address leads to a screen, and one that names none to the first', async () => {
  await open('#complete');
  await expect.element(page.getByText('Nice to meet you, 林悦')).toBeVisible();
  expect(useDemoSignupStore.getState().signup).toMatchObject({
    nickname: '',
    job: null,
    focus: [],
  });
  await open('#elsewhere');
  await expect.element(title('Hi! What should we call you?')).toBeVisible();
});

test('whoever is signed in chooses among what the service suggests', async () => {
  const sam = { email: 'sam@example.com', password: 'sample-pass-1' };
  await useAuthStore.getState().signIn(sam);
  await open('#work');
  await expect.element(button('Researcher')).toBeVisible();
  await expect.element(button('Public sector')).toBeVisible();
  await setLanguage('zh');
  await expect.element(button('研究人员')).toBeVisible();
});
