/*
 * Renders one suggestion as a list item: an icon, a sentence that says what was found, optional
 * details, and the buttons that answer it. The row holds no state of its own. Whether it is busy
 * and whether a voiceprint gets linked come in as props, and clicks go back to the parent through
 * callbacks. The checks for a new person and a new voice come from `suggestionWords.ts` and steer
 * the wording, the icons and the dismiss button. For a merge into a person, the row also loads
 * that person's name, so its text can change once the name arrives.
 */
import type { ReactNode } from 'react';
import { SuggestionEvidenceQuotes } from '#features/summary/evidence/SuggestionEvidenceQuotes.tsx';
import { formatList } from '#i18n/formatList.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import { peopleApi } from '#models/people/api.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import {
  AudioLinesIcon,
  CalendarDaysIcon,
  CheckIcon,
  type IconComponent,
  ListTodoIcon,
  MergeIcon,
  PlusIcon,
  TargetIcon,
  TypeIcon,
  UserIcon,
  UserRoundPlusIcon,
  UsersIcon,
  XIcon,
} from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import type { Suggestion, SuggestionKind } from './suggestion.ts';
import { type OccurrencePlace, SuggestionEvidence } from './SuggestionEvidence.tsx';
import {
  acceptLabel,
  descriptionOf,
  factsOf,
  isPersonCreate,
  isVoiceCreate,
  suggestedRole,
  suggestionTitle,
} from './suggestionWords.ts';

/**
 * The `Record` type demands an icon for each kind, so a kind added to `SuggestionKind` doesn't
 * compile until it has an entry here.
 */
const icons: Record<SuggestionKind, IconComponent> = {
  profile_relation: UserIcon,
  profile_relation_edge: UsersIcon,
  user_hotword: TypeIcon,
  user_todo: ListTodoIcon,
  schedule_event: CalendarDaysIcon,
  voiceprint: AudioLinesIcon,
  profile_goal: TargetIcon,
};

interface SuggestionRowProps extends OccurrencePlace {
  suggestion: Suggestion;
  /**
   * Shows the accept button as loading, and disables the dismiss button and the checkbox.
   */
  busy: boolean;
  /** Whether to show the suggestion in one line. */
  compact: boolean;
  /** Whether the new person also gets the voiceprint that the service has found for them. */
  linksVoice: boolean;
  /**
   * Receives the new state of the checkbox: true if the voiceprint should be linked.
   */
  onLinkVoice: (links: boolean) => void;
  /**
   * Reports the click only. For a new person or voice, the list opens a form first and accepts
   * nothing yet.
   */
  onAccept: () => void;
  onDismiss: () => void;
}

/**
 * Picks one of three wordings. A new person gets a single translated sentence, and this check
 * comes first so that such a suggestion doesn't fall through to the wording for other relations. A
 * suggestion without a relation shows its plain title. The rest show the title in bold between a
 * translated prefix and suffix, and the suffix depends on whether a role is known.
 */
function Title({ suggestion }: { suggestion: Suggestion }) {
  const { t } = useTranslation();
  const title = suggestionTitle(suggestion, t);
  if (isPersonCreate(suggestion)) return t('suggestions.personLead', { name: title });
  if (!suggestion.relation) return title;
  const role = suggestedRole(suggestion, t);
  return (
    <>
      {t('suggestions.detectedPrefix')} <strong>{title}</strong>{' '}
      {role
        ? t('suggestions.detectedSuffix', { role })
        : t('suggestions.detectedSuffixUnknownRole')}
    </>
  );
}

/** Returns the name of the person with whom a suggested person would be merged. */
function useMergeTarget({ relation, target_resource_id }: Suggestion): string | undefined {
  // Without a relation, the id stays undefined even if the suggestion has a target, because the
  // lookup below is for people only.
  const id = relation && target_resource_id;
  // The value is missing until the person has loaded, so callers must cope with an undefined name.
  return useLoaded(id, () => peopleApi.getProfileRelation(id!)).value?.person_name;
}

/** Returns what accepting the suggestion would do, unless the title says it. */
function consequenceOf(suggestion: Suggestion, mergeTarget: string | undefined, t: Translate) {
  // A new person without a known role gets no note, because the caller renders nothing for an
  // empty result.
  if (isPersonCreate(suggestion)) {
    const role = suggestedRole(suggestion, t);
    return role && t('suggestions.suggestedRelation', { role });
  }
  if (suggestion.action !== 'merge_into_resource') return undefined;
  // The reason becomes part of a text key, so a missing one needs a word that can stand in the
  // key.
  const reason = suggestion.resolution_reason ?? 'unknown';
  // The loaded name wins over the one that comes with a voiceprint. For a voiceprint without a
  // relation, `mergeTarget` is undefined, so `merge_target_display_name` is used. If both are
  // missing, the text gives the reason without a name.
  const name = mergeTarget ?? suggestion.voiceprint?.merge_target_display_name;
  return name
    ? t('suggestions.mergeInto', { name, reason: t(`suggestions.mergeReasonShort.${reason}`) })
    : t(`suggestions.mergeReason.${reason}`);
}

const Note = ({ children }: { children: ReactNode }) => (
  <p className="text-[0.8125rem] text-muted">{children}</p>
);

/** Shows the details that compact rows leave out. */
function SuggestionDetails({ suggestion }: { suggestion: Suggestion }) {
  const { t } = useTranslation();
  const aliases = suggestion.relation?.aliases ?? [];
  // A new person is shown without the description, but aliases and one quote still appear.
  const description = isPersonCreate(suggestion) ? undefined : descriptionOf(suggestion);
  return (
    <>
      {aliases.length > 0 && (
        <Note>{t('suggestions.aliases', { names: formatList(aliases) })}</Note>
      )}
      {description && <p className="line-clamp-2 text-[0.8125rem] text-muted">{description}</p>}
      <SuggestionEvidenceQuotes evidence={suggestion.evidence} limit={1} showLinks={false} />
    </>
  );
}

function AcceptIcon({ suggestion, compact }: Pick<SuggestionRowProps, 'suggestion' | 'compact'>) {
  if (isPersonCreate(suggestion) || isVoiceCreate(suggestion))
    return <UserRoundPlusIcon size={15} />;
  if (compact && suggestion.action === 'create') return <PlusIcon size={15} />;
  return <CheckIcon size={15} />;
}

function DismissButton({
  suggestion,
  busy,
  compact,
  onDismiss,
}: Pick<SuggestionRowProps, 'suggestion' | 'busy' | 'compact' | 'onDismiss'>) {
  const { t } = useTranslation();
  const isPerson = isPersonCreate(suggestion);
  // Compact rows spell out the refusal of a new person or voice in a button with text. All other
  // cases use the icon button below, which needs the `aria-label` because it has no visible text.
  if (compact && (isPerson || isVoiceCreate(suggestion)))
    return (
      <Button size="sm" variant="ghost" disabled={busy} onClick={onDismiss}>
        <XIcon size={15} />
        {t(isPerson ? 'suggestions.doNotAdd' : 'suggestions.voiceprint.dismissCreate')}
      </Button>
    );
  return (
    <IconButton
      aria-label={t(isPerson ? 'suggestions.doNotAdd' : 'suggestions.dismiss')}
      disabled={busy}
      className="size-8 rounded-md text-muted hover:bg-surface pointer-coarse:size-11"
      onClick={onDismiss}
    >
      <XIcon size={16} />
    </IconButton>
  );
}

/** Shows a suggestion with its evidence, and buttons to accept or dismiss it. */
export function SuggestionRow({
  suggestion,
  busy,
  compact,
  linksVoice,
  onLinkVoice,
  onAccept,
  onDismiss,
  resolveVoiceprintStartMs,
}: SuggestionRowProps) {
  const { t } = useTranslation();
  const { relation, kind, action } = suggestion;
  // The merge icon takes precedence over the icon of the kind, so a merged hotword doesn't look
  // like a new one.
  const Icon = action === 'merge_into_resource' ? MergeIcon : icons[kind];
  // Runs for every suggestion, because React hooks must be called in the same order on each
  // render. The hook itself decides whether there is a person to look up.
  const mergeTarget = useMergeTarget(suggestion);
  const consequence = consequenceOf(suggestion, mergeTarget, t);
  // Each fact also serves as its own React key below, so the facts of one row have to differ from
  // each other.
  const facts = factsOf(suggestion, compact, t);
  const accept = acceptLabel(suggestion, t);

  // React would write `data-compact="false"` for false, and a CSS selector that only asks for the
  // attribute would match that too. `|| undefined` leaves the attribute out instead.
  return (
    <li className="vl-suggestion" data-compact={compact || undefined} aria-busy={busy || undefined}>
      <span
        className="grid size-8 flex-none place-items-center rounded-full bg-accent-soft text-accent-dark"
        aria-hidden
      >
        <Icon size={17} />
      </span>
      <div className="vl-suggestion__text">
        <p className={cn('text-sm font-medium wrap-anywhere', compact && 'line-clamp-2')}>
          <Title suggestion={suggestion} />
        </p>
        {consequence && <Note>{consequence}</Note>}
        {!compact && <SuggestionDetails suggestion={suggestion} />}
        {action === 'create' && relation?.source_voiceprint_feature_id && (
          <Checkbox checked={linksVoice} disabled={busy} onChange={onLinkVoice}>
            {t('suggestions.linkSourceVoiceprint')}
          </Checkbox>
        )}
        {facts.length > 0 && (
          <p className="flex flex-wrap gap-x-3 text-xs text-faint">
            {facts.map((fact) => (
              <span key={fact}>{fact}</span>
            ))}
          </p>
        )}
      </div>
      <div className="vl-suggestion__answers">
        <SuggestionEvidence
          suggestion={suggestion}
          resolveVoiceprintStartMs={resolveVoiceprintStartMs}
        />
        <Button
          size="sm"
          variant={compact ? 'ghost' : 'secondary'}
          tooltip={accept}
          loading={busy}
          onClick={onAccept}
        >
          <AcceptIcon suggestion={suggestion} compact={compact} />
          {accept}
        </Button>
        <DismissButton
          suggestion={suggestion}
          busy={busy}
          compact={compact}
          onDismiss={onDismiss}
        />
      </div>
    </li>
  );
}
