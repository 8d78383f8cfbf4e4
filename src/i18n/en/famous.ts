/** The library of famous people. */
export const famous = {
  名人: 'Notable',
  '名人库加载中…': 'Loading notable figures…',
}
