/*
 * Runs the questionnaire and the retaking of the assessment in a browser against a test service,
 * and checks both what the user sees and which requests arrive. `signIn` prepares each test: it
 * resets the service and the session, stores new tokens and loads the questionnaire into
 * `useProfileStore`. The components use the same store, so a test can read results from it or
 * overwrite it to imitate an outdated window. Holding requests and dropping answers makes pending
 * and lost responses repeatable.
 */
import { service } from '#base/testing/service.ts';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { setLanguage } from '#i18n/languages.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { personaApi } from '#features/profile/api.ts';
import { PersonalityRetakeButton } from '../persona/PersonalityRetakeButton.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { ColdStartPersonaFlow } from './ColdStartPersonaFlow.tsx';

/**
 * Exact, so that a short name doesn't also match a longer one that contains it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * Reads the store anew on each call, so that `expect.poll` notices updates.
 */
const onboarding = () => useProfileStore.getState().onboarding;

/**
 * The order matters: the service is reset before it issues tokens, and the questionnaire is loaded
 * last, when the new session is in place.
 */
async function signIn(email?: string) {
  await service.reset();
  resetSession();
  storeTokens(await service.signIn(email));
  await useProfileStore.getState().loadOnboarding();
}

// The tests find elements by their English names.
beforeEach(() => setLanguage('en'));

test('sends each answer only once, and shows the persona before the questionnaire ends', async () => {
  await signIn('new@example.com');
  const onDone = vi.fn<() => void>();
  renderElement(
    <MemoryRouter>
      <ColdStartPersonaFlow onDone={onDone} />
    </MemoryRouter>,
  );
  await button('Begin').click();
  const first = page.getByRole('slider', { name: 'After a full week' });
  await expect.element(first).toBeVisible();
  (first.element() as HTMLElement).focus();
  // This single press turns the first answer from 4 into 6, as the request below shows, so a step
  // of the slider isn't a step of 1 on the scale.
  await userEvent.keyboard('{ArrowRight}');
  await expect.element(first).toHaveAttribute('aria-valuetext', 'Quiet time alone');
  // The second click must not send the answer again; the list of requests at the end has just one
  // for this step.
  await button('Next').dblClick();

  // No goal is chosen yet.
  await expect.element(button('Show my persona')).toBeDisabled();
  await button('Feel healthier').click();
  await button('Learn something new').click();
  await button('Something else').click();
  // Goes into the new field without a click, because the field takes the focus when it appears.
  // The spaces test the trimming.
  await userEvent.keyboard(' Sing ');
  // With `includeHidden`, the field is found even if it is hidden from the accessibility tree
  // during saving.
  const goal = page.getByRole('textbox', { includeHidden: true });
  // Keeps the second answer pending until `release`, so that the state during saving can be
  // checked.
  await service.hold('POST /profile/onboarding/answers');
  await button('Show my persona').click();
  // Words that are typed now wouldn't be sent.
  (goal.element() as HTMLElement).focus();
  await userEvent.keyboard('and dance');
  await expect.element(goal).toHaveValue(' Sing ');
  await service.release();
  await expect.element(page.getByRole('heading', { name: 'The exploring leopard' })).toBeVisible();
  // The persona is visible, but the flow ends only when the user leaves it.
  expect(onDone).not.toHaveBeenCalled();

  const sent = (await service.requests()).filter(({ call }) => call.endsWith('/answers'));
  // `toMatchObject` ignores further fields but compares the length of the list, so a repeated
  // request would fail here.
  expect(sent.map(({ body }) => body)).toMatchObject([
    { tendency: { values: [6, 4, 4, 4, 4] } },
    {
      goals: { presets: [expect.stringContaining('HEALTH'), expect.stringContaining('LEARNING')] },
    },
  ]);
  // Neither the outer spaces nor the words typed during saving have arrived.
  expect(onboarding()?.starting_point?.custom_goal).toBe('Sing');
  await button('Go to my profile').click();
  expect(onDone).toHaveBeenCalledOnce();
});

test('ends the questionnaire if it has been completed in another window', async () => {
  await signIn('maud@example.com');
  // Makes the local copy look unfinished although the service has the questionnaire as completed,
  // as if this window had loaded it earlier.
  const answers = { status: 'not_started', step: 'tendency', revision: '0' } as const;
  useProfileStore.setState({ onboarding: { ...onboarding()!, ...answers } });
  const onDone = vi.fn<() => void>();
  renderElement(
    <MemoryRouter initialEntries={['/profile?onboarding=dims']}>
      <ColdStartPersonaFlow onDone={onDone} />
    </MemoryRouter>,
  );
  // Waits until the step is on the page, so that the new load reaches a flow that is already open.
  await expect.element(button('Next')).toBeDisabled();
  await useProfileStore.getState().loadOnboarding();
  // The flow reacts in an effect after rendering, so the call has to be polled for.
  await expect.poll(() => onDone.mock.calls).toHaveLength(1);
});

test("keeps the user's new answers after a conflict with another device", async () => {
  await signIn();
  renderElement(<PersonalityRetakeButton />);
  await button('Retake assessment').click();
  const first = page.getByRole('slider').first();
  await expect.element(first).toBeEnabled();
  (first.element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}');

  // Submits directly through the API and past the store, so the open dialog still works with the
  // older revision.
  const { revision, questionnaire_version } = await personaApi.getProfilePersonalityAssessment();
  await personaApi.submitProfilePersonalityAssessment({
    values: [1, 1, 1, 1, 1],
    expected_revision: revision,
    expected_questionnaire_version: questionnaire_version,
    idempotency_key: 'elsewhere',
  });
  // This attempt meets the conflict: the store takes over the persona from the other device, while
  // the slider stays where the user left it. Only the second press saves the user's own answers.
  await button('Save new persona').click();
  await expect.poll(() => onboarding()?.personality?.code).toBe('ENTJA');
  await expect.element(first).toHaveValue('4');
  await button('Save new persona').click();
  await expect.poll(() => onboarding()?.personality?.code).toBe('INTJA');
});

test('sends the same answers again if the response was lost', async () => {
  await signIn();
  renderElement(
    <ToastProvider>
      <PersonalityRetakeButton />
    </ToastProvider>,
  );
  await button('Retake assessment').click();
  const first = page.getByRole('slider').first();
  await expect.element(first).toBeEnabled();
  (first.element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}');
  const submit = 'POST /profile/personality-assessment:submit';
  const sent = async () => (await service.requests()).filter(({ call }) => call === submit);
  // The service receives the submission but its answer is dropped, so the page can't tell whether
  // it was stored.
  await service.script(submit, { drop: 'answer' }, 99);
  await button('Save new persona').click();
  await expect.element(button('Retry submission')).toBeEnabled();
  // The answers stay locked, because the retry has to repeat the same submission.
  await expect.element(first).toBeDisabled();
  const [lost] = await sent();
  // Ends the dropping of answers and clears the recorded requests, so that `sent` returns only the
  // retry below.
  await service.reset();
  await button('Retry submission').click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  // Compares the whole recorded request, not only the answers in it.
  expect(await sent()).toEqual([lost]);
  expect(onboarding()?.personality?.code).toBe('INTJA');
});
