/*
 * Sample conversation in Chinese among three people who plan a trip, with a summary in Chinese and
 * in English. The summaries are functions: they receive `said` and `who`, and use them to link
 * each statement to a line of the transcript and each task to a speaker. Both languages cite the
 * same Chinese lines, so a change to `lines` can affect both.
 */
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { section } from '../../summary/section.ts';
import type { Conversation } from '../conversation.ts';

/**
 * Each line begins with a key from `speakers`, and the same keys are passed to `who`. The words
 * given to `said` must stay in `lines`, because it throws if no line contains them. For example,
 * `said('要是下雨')` finds the last line, which moves the trip to the following Sunday if it rains.
 */
export const birds: Conversation = {
  title: '周六去湿地观鸟',
  language: 'zh',
  daysAgo: 12,
  hour: 20,
  speakers: { sam: 'Sam', lin: '林悦', hao: '阿浩' },
  lines: [
    ['lin', '周六天气不错，早上有薄雾，八点以后放晴。我们去湿地看鸟吧。'],
    ['hao', '好啊，不过要早。白鹭六点半就出来觅食，八点以后人多，它们就躲到芦苇后面去了。'],
    ['sam', '六点半到的话，我们几点出发？'],
    ['lin', '开车四十分钟，五点四十在地铁口集合，谁也别迟到。'],
    ['hao', '我带两副望远镜，够三个人轮流用。上次那副有点进水，我已经晾干了。'],
    ['sam', '那我负责早饭，豆浆和包子，可以吗？'],
    ['lin', '可以，我要素馅的。对了，东门在修路，这次得从北门进。'],
    ['hao', '北门要提前预约，网上就能约，每人限一张。'],
    ['lin', '我今晚就约，把你们的名字发给我。'],
    ['sam', '要不要顺便数一数鸟？上次你说保护站在征集记录。'],
    ['hao', '对，他们想知道冬天留下来多少只黑脸琵鹭。我们每半小时数一次，回来我把表格交上去。'],
    ['lin', '那就这么定了。要是下雨，就改到下周日。'],
  ],
  summary:
    '周六五点四十在地铁口集合，从北门进湿地观鸟，顺便为保护站记录黑脸琵鹭的数量。下雨改到下周日。',
  // Two sections with different templates: the plan takes nested sections with items, the to-do
  // list takes tasks. Booking the ticket is the one task that is completed, the others are
  // pending. Each assignee is given twice, as a name to display and as a reference to the speaker,
  // and the two must name the same person.
  sections: ({ said, who }) => [
    section('安排', 'fullContentTemplate', {
      sections: [
        {
          title: '时间和路线',
          items: [
            { text: '五点四十在地铁口集合，开车四十分钟。', sources: said('五点四十') },
            { text: '东门修路，从北门进，需要预约。', sources: said('东门在修路') },
            { text: '如果下雨，改到下周日。', sources: said('要是下雨') },
          ],
        },
        {
          title: '观鸟记录',
          items: [{ text: '每半小时数一次黑脸琵鹭，表格交给保护站。', sources: said('黑脸琵鹭') }],
        },
      ],
    }),
    section('待办', 'todoTemplate', {
      tasks: [
        {
          taskId: 'ticket',
          title: '预约北门门票',
          assigneeDisplayName: '林悦',
          assigneeSpeaker: who('lin'),
          status: TaskStatus.COMPLETED,
          sources: said('我今晚就约'),
        },
        {
          taskId: 'breakfast',
          title: '买早饭：豆浆和包子，一份素馅',
          assigneeDisplayName: 'Sam',
          assigneeSpeaker: who('sam'),
          status: TaskStatus.PENDING,
          sources: said('我负责早饭'),
        },
        {
          taskId: 'glasses',
          title: '带两副望远镜',
          assigneeDisplayName: '阿浩',
          assigneeSpeaker: who('hao'),
          status: TaskStatus.PENDING,
          sources: said('两副望远镜'),
        },
      ],
    }),
  ],
  translations: [
    {
      title: 'Birdwatching in the wetland on Saturday',
      language: 'en',
      // Has the same sections, items and tasks as the Chinese summary, in the same order, and
      // repeats each `taskId` and status. Change both together. The text is translated, but the
      // words for `said` stay Chinese, because the transcript exists in that language alone:
      // `said('两副望远镜')` would find nothing if it were written in English.
      sections: ({ said, who }) => [
        section('Plan', 'fullContentTemplate', {
          sections: [
            {
              title: 'Time and route',
              items: [
                {
                  text: 'Meet at the metro exit at 5:40, then drive for forty minutes.',
                  sources: said('五点四十'),
                },
                {
                  text: 'The east gate is closed for roadworks. The north gate needs a booking.',
                  sources: said('东门在修路'),
                },
                { text: 'If it rains, go on Sunday next week.', sources: said('要是下雨') },
              ],
            },
            {
              title: 'Counting birds',
              items: [
                {
                  text: 'Count the black-faced spoonbills every half hour for the reserve.',
                  sources: said('黑脸琵鹭'),
                },
              ],
            },
          ],
        }),
        section('To do', 'todoTemplate', {
          tasks: [
            {
              taskId: 'ticket',
              title: 'Book tickets for the north gate',
              assigneeDisplayName: '林悦',
              assigneeSpeaker: who('lin'),
              status: TaskStatus.COMPLETED,
              sources: said('我今晚就约'),
            },
            {
              taskId: 'breakfast',
              title: 'Buy breakfast: soy milk and buns, one without meat',
              assigneeDisplayName: 'Sam',
              assigneeSpeaker: who('sam'),
              status: TaskStatus.PENDING,
              sources: said('我负责早饭'),
            },
            {
              taskId: 'glasses',
              title: 'Bring two pairs of binoculars',
              assigneeDisplayName: '阿浩',
              assigneeSpeaker: who('hao'),
              status: TaskStatus.PENDING,
              sources: said('两副望远镜'),
            },
          ],
        }),
      ],
    },
  ],
};
