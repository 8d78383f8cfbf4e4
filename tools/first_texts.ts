/** The first paint in the page's language: fixed markup is Chinese, and the app's own scripts come later. */
import { QW_BRAND_DEF } from '../src/i18n/brand_texts.ts'
import { toEnglish } from '../src/i18n/en/index.ts'
import { isChinese } from '../src/i18n/s2t.ts'
import { toTraditionalPage } from '../src/i18n/tw/index.ts'

/**
 * A script element to stand right behind this markup. On English and traditional pages it replaces the texts and labels
 * before it by their translation, before anything is painted.
 */
export function firstTexts(html: string): string {
  const { name, slogan } = QW_BRAND_DEF
  const title = [0, 1, 2].map(at => `${name[at]} · ${slogan[at]}`)
  const rows = textsOf(html).flatMap(zh => {
    const [tw, en] = [toTraditionalPage(zh), toEnglish(zh) ?? zh]
    return tw === zh && en === zh ? [] : [[zh, tw === zh ? 0 : tw, en === zh ? 0 : en]]
  })
  return `<script>(${script})(${JSON.stringify([title, ...rows]).replace(/</g, '\\u003c')})</script>`
}

/** The Chinese texts and labels of markup, each once, without outer blanks. */
function textsOf(html: string): string[] {
  const markup = html.replace(/<!--.*?-->|<(script|style|template|noscript)\b.*?<\/\1>/gs, '')
  const labels = Array.from(markup.matchAll(/\s(?:aria-label|title|placeholder)="([^"]*)"/g), m => m[1]!)
  const texts = markup.split(/<(?:"[^"]*"|[^>"])*>/)
  const found = [...texts, ...labels].map(text => decode(text).trim()).filter(isChinese)
  return [...new Set(found)]
}

const ENTITY: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', '#39': "'", nbsp: '\u00a0' }

function decode(text: string): string {
  return text.replace(/&([#\w]+);/g, (entity, name) => ENTITY[name] ?? entity)
}

/** Runs in the page, as it stands here. */
const script = `rows=>{
let lang;try{lang=localStorage.getItem('qingwu_lang')}catch(e){}
const at=['tw','en'].indexOf(lang)+1;if(!at)return;
document.documentElement.lang=at>1?'en':'zh-Hant';
const texts=new Map(rows.map(row=>[row[0],row[at]||row[0]]));
const put=text=>{const words=text.trim();return texts.has(words)?text.replace(words,()=>texts.get(words)):text};
document.title=put(document.title);
const walk=document.createTreeWalker(document.body,4);
for(let node;node=walk.nextNode();){const text=put(node.data);if(text!==node.data&&!node.parentElement.closest('.qw-raw,script,style'))node.data=text}
for(const name of ['aria-label','title','placeholder'])for(const el of document.querySelectorAll('['+name+']'))el.setAttribute(name,put(el.getAttribute(name)))
}`.replace(/\n/g, '')
