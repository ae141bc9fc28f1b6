import type { Page } from '@playwright/test';
import { installHost } from './support/hosts.ts';
import { expect, test } from './support/service.ts';
import { SignInPage } from './support/signInPage.ts';

/**
 * A locator is looked up again at each use, so the same helper works on one screen after the
 * other.
 */
const next = (page: Page) => page.getByRole('button', { name: 'Next' });
const back = (page: Page) => page.getByRole('button', { name: 'Back' });
const heading = (page: Page, name: string) => page.getByRole('heading', { level: 1, name });

test('a new user can answer the onboarding questions, even after a reload, and reaches the requested page', async ({
  page,
  service,
}) => {
  await service.signIn(page, 'new@example.com');
  await page.goto('/growth');
  const name = page.getByRole('textbox', { name: 'Your name' });
  // The field already contains a name, which fill() replaces as a whole.
  await expect(name).toHaveValue('New');
  await name.fill('Nia');
  // The request must be held before the click. Otherwise the answer could arrive, and the next
  // screen open, before the test types into the old one.
  await service.hold('POST /users/me/onboarding/answers');
  await next(page).click();
  // Words that are typed now wouldn't be sent.
  await name.focus();
  // Raw key presses go to whatever has the focus. fill() would wait for an editable field and
  // couldn't show that the typed words are ignored.
  await page.keyboard.type(' Field');
  await expect(name).toHaveValue('Nia');
  await service.release();
  await expect(heading(page, 'Let Vorlane get to know your voice')).toBeVisible();
  await next(page).click();
  await page.getByRole('button', { name: 'Done' }).last().click();
  await next(page).click();

  // The first three screens are done. After the reload, the test goes straight on with the
  // occupation, so the place must have been kept.
  await page.reload();
  await page.getByRole('button', { name: 'Designer' }).click();
  await next(page).click();
  // An occupation alone isn't enough: without an industry, Next shows an alert and the user stays
  // on the screen.
  await expect(page.getByRole('alert')).toContainText('Industry');
  await page.getByRole('button', { name: 'Industry · Something else' }).click();
  await page.getByRole('textbox', { name: 'Industry' }).fill('Boat building');
  await next(page).click();
  await page.getByRole('button', { name: 'Travel & living' }).click();
  await next(page).click();
  await page.getByRole('button', { name: 'Skip' }).click();

  await expect(page.getByText('Nice to meet you, Nia')).toBeVisible();
  await expect(page.getByText('Designer · Boat building')).toBeVisible();
  // This button would lead away from the page that the user has requested.
  await expect(page.getByRole('button', { name: 'Record your voiceprint' })).toBeHidden();

  // The last screen must show only saved answers, and no text that was typed after going back and never sent.
  await back(page).click();
  await page.getByRole('textbox').fill('A second thought');
  // Stands for the back button of a phone. The event is cancelable, so that a listener can call
  // preventDefault() to report that it has handled it. Here it leads from the text to the topics
  // without sending the text.
  await page.evaluate(() => dispatchEvent(new Event('vorlane:native-back', { cancelable: true })));
  await page.getByRole('button', { name: 'Family' }).click();
  await next(page).click();
  await expect(page.getByText('Travel & living, Family')).toBeVisible();
  await expect(page.getByText('A second thought')).toBeHidden();

  // Once the questions are answered, a reload opens the page that was requested at the beginning.
  // The second reload shows that the questions don't come back.
  await page.reload();
  await expect(page).toHaveURL(/\/growth$/);
  await page.reload();
  await expect(page.locator('#vl-main')).toBeVisible();
});

test('a new user can sign in to an existing account instead, and reaches the requested page', async ({
  page,
  service,
}) => {
  await service.signIn(page, 'new@example.com');
  await page.goto('/growth');
  await page.getByRole('button', { name: 'Use another account' }).click();
  // The requested address has to outlast both the change of account and the sign-in form, since
  // the test doesn't open /growth again.
  await new SignInPage(page, service).signIn();
  await expect(page).toHaveURL(/\/growth$/);
});

test('after a change of language, the occupations are translated and the chosen one is kept', async ({
  page,
  service,
}) => {
  await service.signIn(page, 'new@example.com');
  for (const place of [1, 2, 3]) {
    // Waiting for the number keeps a fast click from hitting the screen that is just being left.
    // After the third click, the fourth screen asks for the occupation.
    await expect(page.getByText(`${place} / 6`)).toBeVisible();
    await next(page).click();
  }
  await page.getByRole('button', { name: 'Engineer' }).click();
  await page.getByRole('button', { name: 'Language' }).click();
  await page.getByRole('menuitemradio', { name: 'Français' }).click();
  await expect(page.getByRole('button', { name: 'Enseignement' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Teacher' })).toBeHidden();
  // The chosen occupation keeps the English word with which it was selected, while the others are
  // translated. Its pressed state shows that the choice is still there.
  await expect(page.getByRole('button', { name: 'Engineer', pressed: true })).toBeVisible();
});

test("the user can try again if the questions can't be loaded or an answer can't be saved", async ({
  page,
  service,
}) => {
  // Set before the sign-in, because the questions are loaded right after it.
  await service.script('GET /users/me/onboarding', { status: 500 });
  await service.signIn(page, 'new@example.com');
  await page.getByRole('button', { name: 'Try again' }).click();
  const name = page.getByRole('textbox', { name: 'Your name' });
  await name.fill('Nia');
  await service.script('POST /users/me/onboarding/answers', { status: 500 });
  await next(page).click();
  const refusal = page.getByText('Couldn’t save');
  await expect(refusal).toBeVisible();
  await expect(name).toHaveValue('Nia');
  // A toast doesn't close by itself while the pointer is over it.
  await refusal.hover();
  // A click would move the pointer away from the toast, which could then close by itself. A key
  // press leaves the pointer there, so the toast can disappear only because the answer was saved.
  await next(page).press('Enter');
  await expect(heading(page, 'Let Vorlane get to know your voice')).toBeVisible();
  await expect(refusal).toBeHidden();
});

test('the onboarding works with the keyboard alone, and each screen focuses its title', async ({
  page,
  service,
}) => {
  // Moves to a button with Tab and presses a key on it. The focus is checked before each step, so
  // a button that already has it needs no Tab. After 30 steps the key is pressed wherever the
  // focus is, and the next check of a title then fails.
  const pressOn = async (name: string, key: string) => {
    const button = page.getByRole('button', { name, exact: true });
    for (let steps = 0; steps < 30; steps += 1) {
      if (await button.evaluate((element) => element === document.activeElement)) break;
      await page.keyboard.press('Tab');
    }
    await page.keyboard.press(key);
  };
  // The focus must be on the title whenever a screen opens, because pressOn() and the single Tab
  // presses count from there.
  const begins = (title: string) => expect(heading(page, title)).toBeFocused();

  await service.signIn(page, 'new@example.com');
  await begins('Hi! What should we call you?');
  // The first Tab reaches the picture, and the second one the name.
  for (const key of ['Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  await begins('Let Vorlane get to know your voice');
  await pressOn('Next', 'Enter');
  await begins('You talk, and this is what you get');
  await pressOn('Next', 'Enter');
  await begins('What kind of work do you do?');
  await pressOn('Designer', 'Space');
  await pressOn('Education', 'Space');
  await pressOn('Next', 'Enter');
  await begins('What’s on your mind lately?');
  await pressOn('Family', 'Space');
  await pressOn('Next', 'Enter');
  await begins('Anything else we should know?');
  await page.keyboard.press('Tab');
  await page.keyboard.type('I build boats.');
  await pressOn('Done', 'Enter');
  await begins('You’re all set. Start recording.');
  await pressOn('Get started', 'Enter');
  // No other page was requested before the sign-in, so the onboarding ends at the start page.
  await expect(page).toHaveURL(`${service.address}/`);
});

test('a user who denies access to the microphone on a phone can continue without a voiceprint', async ({
  page,
  service,
}) => {
  await installHost(page, 'installMobileShell', { microphone: 'denied' });
  await service.signIn(page, 'new@example.com');
  await next(page).click();
  await page.getByRole('button', { name: 'Start recording' }).click();
  const question = page.getByRole('dialog', { name: 'Permission needed' });
  await expect(question.getByRole('button', { name: 'Open settings' })).toBeVisible();
  // Refusing to open the settings must not trap the user: after Escape, Next leads from the second
  // screen to the third.
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await next(page).click();
  await expect(page.getByText('3 / 6')).toBeVisible();
});
