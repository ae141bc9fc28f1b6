/*
 * Lays out a result from finished texts and elements, without loading or translating anything. The
 * persona and the starting goals are optional and independent of each other, while the legal note
 * and the footer with the buttons are always rendered.
 */
import type { ReactNode } from 'react';
import { PersonaTags } from '../persona/PersonaTags.tsx';
import './coldStart.css';

interface PersonaResultViewProps {
  persona?: {
    image: ReactNode;
    hey: ReactNode;
    youAre: string;
    title: string;
    sentence: string;
    tags: readonly string[];
    /** A label for screen readers, if it differs from the default. */
    tagsLabel?: string;
    /**
     * Written to the `data-tone` attribute of the header; if it is undefined, React omits the
     * attribute.
     */
    tone?: string;
  };
  /**
   * With empty `goals`, the sentence stands without a list. The items are keyed by position, so
   * the same text may occur twice, for instance when the user's own goal repeats the label of a
   * preset.
   */
  start?: { title: string; sentence: string; goalsLabel: string; goals: readonly string[] };
  legal: string;
  /** The buttons below the result. */
  children: ReactNode;
}

/** Shows a persona, and the goals with which the user starts. */
export const PersonaResultView = ({ persona, start, legal, children }: PersonaResultViewProps) => (
  <article className="vl-cold-result">
    {persona && (
      <header data-tone={persona.tone}>
        {persona.image}
        <p>{persona.hey}</p>
        <p className="text-muted">{persona.youAre}</p>
        <h3>{persona.title}</h3>
        <p>{persona.sentence}</p>
        <PersonaTags tags={persona.tags} label={persona.tagsLabel} />
      </header>
    )}
    {start && (
      <section>
        <h4>{start.title}</h4>
        <p>{start.sentence}</p>
        {start.goals.length > 0 && (
          <ul aria-label={start.goalsLabel}>
            {start.goals.map((goal, index) => (
              <li key={index}>{goal}</li>
            ))}
          </ul>
        )}
      </section>
    )}
    <p className="vl-cold-step__legal">{legal}</p>
    <footer>{children}</footer>
  </article>
);
