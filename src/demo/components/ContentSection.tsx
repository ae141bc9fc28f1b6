/*
 * Renders the demo section for content: cards, avatars, Markdown, lists, summaries and brand
 * marks. Most specimens are fixed and need no state, so the component only reads translations and
 * passes constants down. One list of names feeds both the avatars and the plain list, while the
 * larger demos are components of their own that take no props from here.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { BrandTile } from '#ui/brand/BrandTile.tsx';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { BrandWordmark } from '#ui/brand/BrandWordmark.tsx';
import { QuendrelCube } from '#ui/brand/QuendrelCube.tsx';
import {
  Card,
  CardContent,
  CardDescription,
  CardFooter,
  CardHeader,
  CardTitle,
} from '#ui/common/Card.tsx';
import { ReadingDetails } from '#ui/common/ReadingDetails.tsx';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { MemoryGlyph } from '#ui/icons/MemoryGlyph.tsx';
import { PlainList } from '#ui/list/PlainList.tsx';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { Avatar } from '#ui/status/Avatar.tsx';
import { DemoSection } from './DemoSection.tsx';
import { HomeLookDemo } from './home/HomeLookDemo.tsx';
import { sampleMarkdown } from './sampleMarkdown.ts';
import { Example, Specimens } from './Specimens.tsx';
import { NoSpeechMomentDemo } from './states/NoSpeechMomentDemo.tsx';
import { SuggestionSpecimens } from './SuggestionSpecimens.tsx';
import { SummaryCardSpecimens } from './summary/SummaryCardSpecimens.tsx';

/**
 * Sample names in several scripts, with and without spaces, plus a generic speaker label. Each
 * name also serves as its own React key and as the item key of PlainList, so the entries must stay
 * unique: a second 'Diego' would give two siblings the same key. The array sits at module level,
 * which keeps its identity the same between renders.
 */
const people = [
  '林予安',
  '周启明',
  'Amélie Laurent',
  'Speaker 3',
  'Diego',
  '김민준',
  '佐藤',
  'Noor',
];
/**
 * The id 'content' must have an entry in demoSections, because DemoSection takes its heading from
 * there and throws while rendering if it finds none.
 */
export function ContentSection() {
  // Texts that go through t follow the chosen language. The figures, the unit and the label of the
  // Markdown sample are literals and stay the same in each language.
  const { t } = useTranslation();
  // The avatars made from the list sit inside PersonToneProvider, which receives the same names.
  // The four single examples after it stand outside that provider: an empty name, an image, the
  // same image with tinted, and a size of 64 with a click handler. That handler does nothing; it
  // is there to show the avatar with onClick set. Keep the handler when editing, or that example
  // loses the prop it demonstrates.
  return (
    <DemoSection id="content">
      <Specimens name="Card" column="18rem">
        <Card>
          <CardHeader>
            <CardTitle>{t('ui2.appearance')}</CardTitle>
            <CardDescription>{t('ui2.sectionHint')}</CardDescription>
          </CardHeader>
          <CardContent>
            <StatList>
              <Stat label={t('nav.record')} value="128" unit="min" />
              <Stat
                label={t('nav.timeline')}
                value="12"
                extra={<small className="text-success">+3</small>}
              />
            </StatList>
          </CardContent>
          <CardFooter>
            <Button size="sm">{t('common.viewAll')}</Button>
            <Button size="sm" variant="ghost">
              {t('common.cancel')}
            </Button>
          </CardFooter>
        </Card>
      </Specimens>
      <Specimens name="ReadingDetails">
        <ReadingDetails label={t('common.view')}>{t('errors.crashHint')}</ReadingDetails>
      </Specimens>
      <Specimens name="Avatar, PersonToneProvider">
        <PersonToneProvider names={people}>
          {people.map((name) => (
            <Avatar key={name} name={name} />
          ))}
        </PersonToneProvider>
        <Example>
          <Avatar name="" />
        </Example>
        <Example>
          <Avatar name="林予安" src="/favicon.svg" />
        </Example>
        <Example>
          <Avatar name="林予安" src="/favicon.svg" tinted />
        </Example>
        <Example>
          <Avatar name="林予安" size={64} onClick={() => {}} />
        </Example>
      </Specimens>
      <Specimens name="MarkdownView">
        <MarkdownView markdown={sampleMarkdown} label="示例文档" className="min-w-0" />
      </Specimens>
      <Specimens name="PlainList" column="18rem">
        <div className="vl-card self-start p-4">
          <PlainList
            items={people}
            itemKey={(name) => name}
            renderItem={(name) => <p className="py-1">{name}</p>}
          />
        </div>
      </Specimens>
      <HomeLookDemo />
      <SummaryCardSpecimens />
      <Specimens name="MomentStatusChip" column="20rem">
        <NoSpeechMomentDemo />
      </Specimens>
      <SuggestionSpecimens />
      <Specimens name="BrandLockup, BrandWordmark, BrandWord, BrandMark, BrandTile, QuendrelCube, MemoryGlyph">
        <div className="flex flex-wrap items-center gap-8">
          <BrandLockup />
          <BrandWordmark className="text-xl" />
          <BrandWord className="text-2xl font-semibold" />
          <BrandMark />
          <BrandTile size={40} />
          <QuendrelCube className="size-24" />
          <MemoryGlyph size={20} />
        </div>
      </Specimens>
    </DemoSection>
  );
}
