/*
 * Holds the Japanese privacy policy and terms, with the same two documents, section anchors and
 * shared components as the other translations. `Explained` lays out the kinds of stored data as a
 * table, `ContactLink` inserts the address from `legalMeta`, and the links take their targets from
 * `appRoutes`. Word order differs from the European texts, so links stand in the middle of
 * sentences, with particles after them. That is why each language has whole JSX sentences of its
 * own instead of fragments joined around a common link.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { ContactLink } from '../ContactLink.tsx';
import { Explained } from '../Explained.tsx';
import type { LegalDocuments } from '../legalDocument.ts';

/**
 * Japanese is written without spaces between words, so the line breaks matter here. JSX drops a
 * break next to a tag, so “管理は”, the link “設定” and “から行えます” join without a gap, and no `{' '}` is
 * needed. A break in the middle of a text would become a visible space, so long sentences stay on
 * one line and must not be wrapped. The `id` values remain the English anchors and are the same as
 * in the other languages. `ContactLink` has no children here, so the address itself appears in the
 * sentence.
 */
export const ja: LegalDocuments = {
  privacy: {
    title: 'プライバシーポリシー',
    summary: 'Vorlaneが保存する情報と、その使い道、削除の方法をまとめました。',
    sections: [
      {
        id: 'what-we-keep',
        title: '保存する情報',
        content: (
          <Explained
            rows={[
              [
                'アカウント',
                '名前と画像、そしてログインに使うもの（メールアドレス、電話番号、WeChat、Apple）。',
              ],
              ['会話', '録音とその文字起こし、要約、追加したファイルやメモ。'],
              [
                '声紋',
                '誰が話しているかを聞き分けるための短い音声です。ご自身で作成したものと、「話したのは誰ですか？」で名前を付けた人のもの（チェックを外した場合を除く）を保存します。',
              ],
              [
                'プロフィール',
                '仕事や関心についてご自身で入力した内容と、会話からVorlaneがまとめた内容。',
              ],
              [
                '利用状況とデバイス',
                '使った機能、応答の速さ、エラー、Vorlaneのバージョン、デバイスの種類。文字起こしの修正を保存できなかったときは、その文章も含みます。',
              ],
            ]}
          />
        ),
      },
      {
        id: 'what-for',
        title: '使い道',
        content: (
          <>
            <p>
              会話の録音、文字起こし、要約、会話についての質問への回答、アカウントの保護、不具合の発見と修正に使います。
            </p>
            <p>広告は表示しません。データの販売もしません。</p>
          </>
        ),
      },
      {
        id: 'who-sees-it',
        title: '見ることができる人',
        content: (
          <ul>
            <li>あなた自身。</li>
            <li>
              共有リンク、プロジェクト、会議を通じて、あなたが招いた人。共有リンクを知っている人は、あなたが取り消すまで内容を開けます。
            </li>
            <li>あなたがVorlaneに接続したサービス。そこへ送った内容を受け取ります。</li>
            <li>
              アカウントを開く権限を持つVorlaneの管理者。あなたと同じ内容を見ることができます。
            </li>
            <li>
              技術面で私たちの運営を支える事業者。その目的以外にデータを使うことはできません。
            </li>
          </ul>
        ),
      },
      {
        id: 'on-your-device',
        title: 'お使いのデバイスに残るもの',
        content: (
          <p>
            ブラウザやアプリは、ログインの状態と設定を記憶します。録音はアップロードが終わるまで、書いたまま送っていない内容はログアウトするまで、または1か月間使われないときまで保管します。その前にデータを消去すると、どちらも失われます。デスクトップアプリは、アップロードやログアウトの後も録音をフォルダーに残します。
          </p>
        ),
      },
      {
        id: 'how-long',
        title: '保存する期間',
        content: (
          <p>
            内容またはアカウントを削除するまで保存します。アカウントを削除すると、その中の内容もすべて削除されます。組織の全員に向けて書いた内容と、ほかの人のプロジェクトにあるあなたのファイルは残ります。
          </p>
        ),
      },
      {
        id: 'your-choices',
        title: 'あなたにできること',
        content: (
          <p>
            ご自身のデータは、Vorlaneの中で確認、訂正、削除できます。アカウントの管理は
            <Link to={appRoutes.settingsAccount}>設定</Link>
            から行えます。データの写しが必要なときや、ここではできないことがあるときは、
            <ContactLink />
            までご連絡ください。
          </p>
        ),
      },
    ],
  },
  terms: {
    title: '利用規約',
    summary: 'Vorlaneを使うときの決まりです。利用を始めると、同意したことになります。',
    sections: [
      {
        id: 'the-service',
        title: 'Vorlaneがすること',
        content: (
          <p>
            Vorlaneは会話を録音し、文字に起こし、要約します。文字起こし、要約、回答は機械が作るため、誤りを含むことがあります。大切な内容は、確かめてからお使いください。
          </p>
        ),
      },
      {
        id: 'your-account',
        title: 'アカウント',
        content: (
          <ul>
            <li>パスワードとログイン用のコードは、誰にも教えないでください。</li>
            <li>誰かがアカウントに入ったときは、パスワードを変更し、私たちにお知らせください。</li>
            <li>
              アカウントは、いつでも<Link to={appRoutes.settingsAccount}>設定</Link>
              から削除できます。
            </li>
          </ul>
        ),
      },
      {
        id: 'your-content',
        title: 'あなたの内容',
        content: (
          <p>
            録音したものや書いたものは、これからもあなたのものです。サービスに必要な範囲で、私たちが保存し処理することを許可していただきます。詳しくは
            <PublicLink to={appRoutes.privacy}>プライバシーポリシー</PublicLink>をご覧ください。
          </p>
        ),
      },
      {
        id: 'recording-others',
        title: 'ほかの人を録音するとき',
        content: (
          <p>
            録音の前に、全員の同意を得てください。同意のない録音は多くの地域で違法であり、その責任は録音した人にあります。
          </p>
        ),
      },
      {
        id: 'fair-use',
        title: 'してはいけないこと',
        content: (
          <ul>
            <li>Vorlaneを使って法律に違反したり、他人の権利を侵害したりすること。</li>
            <li>自分のものではないアカウントやデータに入り込むこと。</li>
            <li>サービスを妨害したり、制限を回避したりすること。</li>
          </ul>
        ),
      },
      {
        id: 'availability',
        title: '変更と中断',
        content: (
          <p>
            Vorlaneは改良を続けており、機能が増えることも、なくなることもあります。止まらないよう努めますが、絶対に止まらないとはお約束できません。失っては困るものは、控えを残しておいてください。
          </p>
        ),
      },
      {
        id: 'ending',
        title: '利用の終了',
        content: (
          <p>
            利用はいつでもやめられます。この規約に著しく違反した場合は、理由をお伝えしたうえで、アカウントを閉鎖することがあります。
          </p>
        ),
      },
      {
        id: 'these-terms',
        title: 'この規約について',
        content: (
          <p>
            変更するときは、新しい版を日付とともにここに掲載します。この規約は、法律が認めるあなたの権利を損なうものではありません。ご質問は
            <ContactLink />
            までお寄せください。
          </p>
        ),
      },
    ],
  },
};
