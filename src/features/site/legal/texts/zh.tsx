/*
 * Supplies the Chinese wording of the privacy policy and the terms of service in the structure
 * that LegalDocuments prescribes. The content is static JSX: plain paragraphs and lists, plus a
 * table of term and explanation pairs handed to Explained. Links are embedded in the sentences, so
 * moving a route in appRoutes needs no edit here, but rewording a sentence means placing its link
 * again. The privacy policy sends readers to the account settings, and the terms send them both
 * there and to the privacy policy.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { ContactLink } from '../ContactLink.tsx';
import { Explained } from '../Explained.tsx';
import type { LegalDocuments } from '../legalDocument.ts';

/**
 * Chinese has no spaces between words, and JSX would turn a line break inside the text into a
 * visible space. That is why long paragraphs stay on one line; the breaks after the product name
 * are harmless, since a space belongs there. A break next to a tag disappears instead, so 在 and
 * the settings link still join up without a gap. Where a space is wanted before a tag on the next
 * line, as before the contact link in the last section, {' '} adds it. Section ids stay in English
 * and match the Korean ones; translate the titles, not the ids.
 */
export const zh: LegalDocuments = {
  privacy: {
    title: '隐私政策',
    summary: 'Vorlane 保存了关于你的哪些信息、用来做什么，以及怎样删除。',
    sections: [
      {
        id: 'what-we-keep',
        title: '我们保存什么',
        content: (
          <Explained
            rows={[
              ['账号', '你的昵称和头像，以及登录方式：邮箱、手机号、微信或 Apple。'],
              ['对话', '录音、转写出的原文、纪要，以及你添加的文件和笔记。'],
              [
                '声纹',
                '一小段声音样本，用来分辨是谁在说话：你自己创建的，以及你在“谁在发言？”中标注的人的声音，除非你在那里取消勾选。',
              ],
              ['个人画像', '你填写的工作和兴趣，以及 Vorlane 从你的对话中整理出的相关内容。'],
              [
                '使用与设备',
                '用了哪些功能、响应快慢、出错情况、Vorlane 的版本和设备类型。如果对原文的修改未能保存，还包括修改的文字。',
              ],
            ]}
          />
        ),
      },
      {
        id: 'what-for',
        title: '用来做什么',
        content: (
          <>
            <p>
              录音、转写和总结你的对话，回答你关于这些对话的问题，保护账号安全，发现并修复问题。
            </p>
            <p>我们不投放广告，也不出售数据。</p>
          </>
        ),
      },
      {
        id: 'who-sees-it',
        title: '谁能看到',
        content: (
          <ul>
            <li>你自己。</li>
            <li>
              你允许的人：通过分享链接、项目或会议。在你撤回之前，拿到分享链接的人都能打开其中的内容。
            </li>
            <li>你连接到 Vorlane 的其他服务：它们会收到你发送过去的内容。</li>
            <li>有权打开账号的 Vorlane 管理员：他们能看到你所看到的内容。</li>
            <li>为我们提供技术支持的服务方：只能将你的数据用于这项工作。</li>
          </ul>
        ),
      },
      {
        id: 'on-your-device',
        title: '保存在你的设备上',
        content: (
          <p>
            浏览器或应用会记住你的登录状态和各项设置。录音会保存到上传完成；写好但未发送的内容会保存到你退出登录，或连续一个月没有使用为止。如果在此之前清除了数据，这些内容就会丢失。桌面应用会把录音保存在文件夹中，上传完成和退出登录后仍会保留。
          </p>
        ),
      },
      {
        id: 'how-long',
        title: '保存多久',
        content: (
          <p>
            直到你删除内容或注销账号。注销账号后，其中的全部内容都会删除。你写给整个组织的内容，以及你在他人项目中的文件会保留。
          </p>
        ),
      },
      {
        id: 'your-choices',
        title: '你可以做什么',
        content: (
          <p>
            你可以在 Vorlane 中查看、更正和删除自己的数据，账号本身在
            <Link to={appRoutes.settingsAccount}>设置</Link>
            中管理。如果想要一份数据副本，或需要办理在这里做不到的事，请写信至 <ContactLink />。
          </p>
        ),
      },
    ],
  },
  terms: {
    title: '服务条款',
    summary: '使用 Vorlane 的规则。开始使用即表示你同意这些规则。',
    sections: [
      {
        id: 'the-service',
        title: 'Vorlane 做什么',
        content: (
          <p>
            Vorlane
            录下对话，转成文字并写出纪要。转写、纪要和回答都由机器生成，可能有误。重要内容请先核对，再作依据。
          </p>
        ),
      },
      {
        id: 'your-account',
        title: '你的账号',
        content: (
          <ul>
            <li>不要把密码和登录验证码告诉别人。</li>
            <li>如果有人进入了你的账号，请修改密码并告诉我们。</li>
            <li>
              你可以随时在<Link to={appRoutes.settingsAccount}>设置</Link>中注销账号。
            </li>
          </ul>
        ),
      },
      {
        id: 'your-content',
        title: '你的内容',
        content: (
          <p>
            你录下和写下的内容始终属于你。你允许我们在提供服务所需的范围内保存和处理它们，具体方式见
            <PublicLink to={appRoutes.privacy}>隐私政策</PublicLink>。
          </p>
        ),
      },
      {
        id: 'recording-others',
        title: '录下他人的声音',
        content: (
          <p>
            录音前，请先征得每个人的同意。在许多地方，未经同意录音是违法的，责任由录音的人承担。
          </p>
        ),
      },
      {
        id: 'fair-use',
        title: '不允许的行为',
        content: (
          <ul>
            <li>利用 Vorlane 违反法律或侵犯他人权利。</li>
            <li>进入不属于你的账号或获取不属于你的数据。</li>
            <li>干扰服务，或绕过它的限制。</li>
          </ul>
        ),
      },
      {
        id: 'availability',
        title: '变更与中断',
        content: (
          <p>
            Vorlane
            会不断改进，功能可能增加，也可能取消。我们尽力保持服务运行，但无法保证永不出错。不能丢失的内容，请自己留一份备份。
          </p>
        ),
      },
      {
        id: 'ending',
        title: '终止使用',
        content: (
          <p>你可以随时停止使用。如果有人严重违反这些规则，我们可能会关闭其账号，并说明原因。</p>
        ),
      },
      {
        id: 'these-terms',
        title: '关于本条款',
        content: (
          <p>
            条款如有变更，新版本会连同日期一起公布在这里。其中任何内容都不影响法律赋予你的权利。如有疑问，请写信至{' '}
            <ContactLink />。
          </p>
        ),
      },
    ],
  },
};
