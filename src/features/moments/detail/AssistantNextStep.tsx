/*
 * Renders one card for each assistant task and, on a click, opens the chat with a prepared task.
 * The key of a step selects all its texts, both on the card and in the new thread. The task
 * travels in the navigation state, not in the address. Nothing is rendered without the assistant's
 * `agent` capability.
 */
import { useNavigate } from 'react-router';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { useTranslation } from '#i18n/texts.ts';
import { createAssistantTaskState } from '#routing/assistantTask.ts';
import { appRoutes } from '#routing/paths.ts';
import { ListChecksIcon, MailIcon, NotebookPenIcon, WandSparklesIcon } from '#ui/icons/icons.ts';

/**
 * Each key needs five texts: for `prep` these are `prep`, `prepHint`, `prepPrompt` and
 * `threadAction.prep` under `assistant.nextStep`, besides its place in the shared `threadTitle`.
 * `as const` keeps the keys literal, so that the composed text keys can be type-checked.
 */
const steps = [
  { key: 'followUp', icon: MailIcon },
  { key: 'prep', icon: NotebookPenIcon },
  { key: 'todos', icon: ListChecksIcon },
] as const;

interface AssistantNextStepProps {
  moment: { id: number; title: string };
}

/** Offers tasks that the assistant can do with a moment. Each button starts a new thread about the moment. */
export function AssistantNextStep({ moment }: AssistantNextStepProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { agent } = useAssistantCapabilities();
  // This return must stay below the hooks, because React needs the same hooks in each render, even
  // when the capability changes.
  if (!agent) return null;

  function begin(key: (typeof steps)[number]['key']) {
    // The translated action is inserted into the thread title together with the title of the
    // moment.
    const action = t(`assistant.nextStep.threadAction.${key}`);
    const task = {
      prompt: t(`assistant.nextStep.${key}Prompt`),
      moment,
      title: t('assistant.nextStep.threadTitle', { meeting: moment.title, action }),
    };
    void navigate(appRoutes.chat, { state: createAssistantTaskState(task) });
  }

  return (
    <section aria-label={t('assistant.nextStep.aria')} className="mt-8 grid gap-3">
      <h2 className="flex items-center gap-2 text-base font-bold">
        <WandSparklesIcon size={18} className="text-accent" />
        {t('assistant.nextStep.title')}
      </h2>
      <div className="grid gap-3 sm:grid-cols-3">
        {steps.map(({ key, icon: Icon }) => (
          <button
            key={key}
            type="button"
            className="vl-card flex items-start gap-3 p-4 text-left hover:bg-accent-soft"
            onClick={() => begin(key)}
          >
            <Icon size={18} className="mt-0.5 shrink-0 text-accent" />
            <span className="grid gap-0.5">
              <span className="text-sm font-semibold">{t(`assistant.nextStep.${key}`)}</span>
              <span className="text-xs text-muted">{t(`assistant.nextStep.${key}Hint`)}</span>
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}
