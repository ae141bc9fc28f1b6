/*
 * Renders the two attention cards for a user who has answered the questions but has no measured
 * topics. Goal labels stand in for topics and are shown with a dash instead of a share, and the
 * keywords are derived from the persona. Either half can be empty independently, and then grey
 * pills fill its place. Everything is computed from the persona on each render, so there is no
 * state to keep in step.
 */
import '#features/profilePage/attention/attention.css';
import { NotebookPenIcon } from '#ui/icons/icons.ts';
import type { ColdStartPersona } from '../coldStart/persona.ts';
import { AttentionCards } from './AttentionCards.tsx';
import { coldKeywords } from './attentionPreview.ts';

/**
 * The pill is hidden from assistive technology because it carries no information. Its width also
 * serves as the key in the lists below, so the widths within one list must differ.
 */
const Placeholder = ({ width }: { width: number }) => (
  <span className="block h-6 rounded-full bg-surface" style={{ width }} aria-hidden />
);

/** What is known of somebody's mind right after the questions: nothing but the answers. */
export function ColdAttention({ persona }: { persona: ColdStartPersona }) {
  const { goalLabels } = persona;
  // The words are used as React keys, so they need to be distinct. The goal rows use their
  // position instead and tolerate equal labels.
  const keywords = coldKeywords(persona);
  const hasGoals = goalLabels.length > 0;
  return (
    <AttentionCards
      icon={NotebookPenIcon}
      title="近期关注"
      chip={hasGoals ? '初始估计' : undefined}
      cloudTitle="关键词"
      topics={
        <>
          {hasGoals ? (
            <ul className="vl-attention-rows">
              {goalLabels.map((label, place) => (
                <li key={place}>
                  <div>
                    <span className="vl-attention-rows__name">{label}</span>
                    <span className="vl-attention-rows__share">—</span>
                    <span className="vl-attention-rows__bar" />
                  </div>
                </li>
              ))}
            </ul>
          ) : (
            <>
              <p className="text-sm text-muted">还没有可以展示的话题</p>
              {[180, 140, 160].map((width) => (
                <Placeholder key={width} width={width} />
              ))}
            </>
          )}
          <p className="text-xs text-muted">
            {hasGoals
              ? '聊到这些话题后，占比和趋势会自动长出来'
              : '聊过几句之后，这里会出现你的关注话题'}
          </p>
        </>
      }
    >
      <ul className="vl-attention-chips">
        {keywords.map((word) => (
          <li key={word}>{word}</li>
        ))}
      </ul>
      {keywords.length === 0 && (
        <div className="flex flex-wrap gap-2">
          {[72, 54, 88, 60].map((width) => (
            <Placeholder key={width} width={width} />
          ))}
        </div>
      )}
    </AttentionCards>
  );
}
