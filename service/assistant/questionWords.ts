import { clientTexts } from '../core/clientTexts.ts';
import { queryTermsOf, termsOf } from '../moments/searchTerms.ts';

/** Beginnings of questions that the client suggests. */
const beginnings = clientTexts('assistant.quickStart.personPrompt');

/** Words that occur in any question and don't say what the question is about. */
const askingWords = new Set(
  termsOf(`
    the and for what when where which whose who whom why how about does did done have has had with from this that these
    those they them their there here were was are been being will would could should shall can may must not but you your
    our his her him she its any all some last talk said say says tell told know get got let one out into than then please
    qui que quoi quel quelle quels quelles quand comment pourquoi combien est sont était être ont avait avoir fait faire
    les des une aux dans pour par sur avec sans sous chez mais pas plus nous vous ils elles lui leur leurs son ses mon mes
    ton tes notre votre cette ces cela dit dire parle parler dernier dernière
    qué quién quiénes cuál cuáles cuándo cómo dónde cuánto por para con sin sobre del las los una unos unas fue era son
    está están ser estar hay han hace hacer como pero más nos sus mis tus nuestro nuestra ese esa eso este esta esto
    dijo decir habló hablar último última
    什么 怎么 怎样 哪里 哪些 谁的 为什么 我们 你们 他们 是不是 有没有 说了
    何を 何が 何の 誰が 誰の 誰に いつ どこ なぜ どう どの ですか ますか ました でした します から まで について
    무엇을 무엇이 누가 누구 언제 어디 어떻게 나요 니까 습니다 했다 에서 에게
    ${beginnings.join(' ')}`),
);

/** Limit for the number of search words. Each word is searched for in all conversations. */
const mostWords = 50;

/**
 * Matches words with a capital letter within a sentence, such as the name "Will". Names are searched for even if they
 * look like common words.
 */
const names = /(?<=\p{Ll},? )\p{Lu}[\p{L}\p{M}]{2,}/gu;

/** Returns the words to search for. In languages without blanks, these are pairs of characters. */
export function wordsOf(question: string): string[] {
  const terms = queryTermsOf(question).map(([term]) => term);
  const named = termsOf((question.match(names) ?? []).join(' '));
  // If the question is a single word, search for that word even if it is short.
  const least = terms.length === 1 ? 1 : 2;
  const isTelling = (word: string) =>
    named.includes(word) ||
    (!askingWords.has(word) && word.length >= least + Number(/^[\p{sc=Latin}\p{N}]/u.test(word)));
  return [...new Set(terms.filter(isTelling))].slice(0, mostWords);
}

/** Returns how many of the words occur in a text. */
export function hitsOf(words: string[], text: string): number {
  const terms = [...new Set(termsOf(text))];
  return words.filter((word) => terms.some((term) => term.startsWith(word))).length;
}
