/**
 * The tables, as a list of steps. A step that has run anywhere is never changed: a new one goes to the end. Times are
 * milliseconds since 1970.
 */
import { Sql, sql } from './sql.ts'
import type { Store } from './store.ts'

/**
 * The name is what a database remembers of a step, so it is as fixed as the statements: under a
 * new name 'accounts' would run again and fail, since `users` is there already. Steps build on
 * those before them: 'earlier versions' and 'known networks, proved owners, sizes' alter `charts`,
 * which 'records' creates. A statement has a string of its own, because PGlite's `query` takes one
 * at a time. What is added to a table must suit the rows it already holds: hence the defaults
 * beside `not null`, and `not valid` on the check of `app_config`, which leaves old rows unchecked
 * but tests whatever is inserted or updated from then on.
 */
const STEPS: [name: string, statements: string[]][] = [
  [
    'accounts',
    [
      `create table users (
        id text primary key,
        created bigint not null,
        email text not null default '',
        verified boolean not null default false,
        password text,
        name text not null default '',
        nickname text not null default '',
        real_name text not null default '',
        profile text not null default '',
        lang text not null default 'zh',
        phone text not null default '',
        phone_iso text not null default '',
        phone_verified boolean not null default false,
        referrer text not null default '',
        referred_by text not null default '',
        share_code text not null unique,
        member_id text not null,
        member_id_chg integer not null default 0,
        member_id_extra integer not null default 0,
        note_prefs text,
        prefs text,
        email_opt_out boolean not null default false,
        ai_local_only boolean not null default false,
        mail_no_news boolean not null default false,
        mail_mkt boolean not null default false,
        mail_mkt_at bigint,
        ntc_no_event boolean not null default false,
        blocked boolean not null default false
      )`,
      `create unique index users_email on users (lower(email)) where email <> ''`,
      `create unique index users_phone on users (phone) where phone_verified`,
      `create unique index users_member_id on users (lower(member_id))`,
      // tokens and codes are kept as hashes only
      `create table sessions (
        hash text primary key,
        user_id text not null references users on delete cascade,
        expires bigint not null
      )`,
      `create index sessions_user on sessions (user_id)`,
      `create table mail_links (
        hash text primary key,
        kind text not null,
        user_id text not null references users on delete cascade,
        email text not null,
        expires bigint not null
      )`,
      `create table codes (
        id text primary key,
        kind text not null,
        sent_to text not null,
        hash text not null,
        tries integer not null default 0,
        sent bigint not null,
        expires bigint not null,
        unique (kind, sent_to)
      )`,
      `create unlogged table limits (
        what text primary key,
        times integer not null,
        until bigint not null
      )`,
      `create table secrets (name text primary key, value text not null)`,
    ],
  ],
  [
    'records',
    [
      // data is kept as the text that was sent: another order of its keys would read as a change
      `create table charts (
        id text primary key,
        owner text not null references users on delete cascade,
        cid text not null,
        data text,
        cupd bigint not null,
        rev bigint not null,
        deleted boolean not null,
        unique (owner, cid)
      )`,
      `create index charts_order on charts (owner, cupd, id)`,
      `create table combos (
        id text primary key,
        owner text not null references users on delete cascade,
        kind text not null,
        cid text not null,
        data text,
        cupd bigint not null,
        rev bigint not null,
        deleted boolean not null,
        unique (owner, cid)
      )`,
      `create index combos_order on combos (owner, id)`,
      `create table app_config (
        id text primary key,
        key text not null unique,
        enabled boolean not null,
        pub text not null,
        more text not null default '{}',
        seed text not null
      )`,
    ],
  ],
  [
    'lists and logs',
    [
      `create table famous (
        id text primary key,
        sort integer not null default 0,
        name text not null,
        more text not null default '{}'
      )`,
      `create table report_log (
        id text primary key,
        owner text not null references users on delete cascade,
        created bigint not null,
        kind text not null,
        report_type text not null,
        chart_name text not null default '',
        file_name text not null default '',
        rec_id text not null default '',
        chart_key text not null default '',
        pillars text not null default '',
        input text,
        stored boolean not null default false
      )`,
      `create index report_log_order on report_log (owner, created)`,
      `create table chart_log (
        id text primary key,
        owner text not null references users on delete cascade,
        at bigint not null,
        dev text not null,
        plat text not null,
        ver text not null,
        state text,
        items text not null
      )`,
      `create index chart_log_order on chart_log (owner, at)`,
    ],
  ],
  [
    'earlier versions',
    [`alter table charts add past text not null default ''`, `alter table combos add past text not null default ''`],
  ],
  [
    'known networks, proved owners, sizes',
    [
      `create table known_networks (
        user_id text not null references users on delete cascade,
        network text not null,
        until bigint not null,
        primary key (user_id, network)
      )`,
      `alter table users add owner_proved boolean not null default false`,
      `update users set owner_proved = verified`,
      `create index users_phone_all on users (phone) where phone <> ''`,
      `alter table charts add size integer generated always as (coalesce(octet_length(data), 0)) stored`,
      `alter table combos add size integer generated always as (coalesce(octet_length(data), 0)) stored`,
    ],
  ],
  [
    'kept readings',
    [
      // compressed markup
      `alter table report_log add content text`,
      `create unique index report_log_reading on report_log (owner, chart_key, pillars) where stored`,
    ],
  ],
  [
    'accounts elsewhere, notices',
    [
      // an account at another provider, by the name that it has there
      `create table logins (
        provider text not null,
        subject text not null,
        user_id text not null references users on delete cascade,
        primary key (provider, subject),
        unique (user_id, provider)
      )`,
      `create table tickets (hash text primary key, kind text not null, proved text not null, expires bigint not null)`,
      // written by who runs the service; the README tells how
      `create table notices (
        id text primary key default substr(md5(random()::text), 1, 15) check (id ~ '^[A-Za-z0-9]{1,30}$'),
        kind text not null default 'system' check (kind in ('feature', 'event', 'system', 'maint')),
        title text not null,
        title_tw text not null default '',
        title_en text not null default '',
        body text not null default '',
        body_tw text not null default '',
        body_en text not null default '',
        link text not null default '',
        link_label text not null default '',
        link_label_tw text not null default '',
        link_label_en text not null default '',
        popup boolean not null default false,
        prio integer not null default 0,
        start_at timestamptz not null default now(),
        end_at timestamptz,
        -- for one user; for all when it is empty
        user_id text references users on delete cascade
      )`,
      `create table notice_marks (
        user_id text not null references users on delete cascade,
        notice_id text not null references notices on delete cascade,
        read boolean not null default false,
        popped boolean not null default false,
        seen boolean not null default false,
        clicked boolean not null default false,
        primary key (user_id, notice_id)
      )`,
      `create table feedback (
        ticket text primary key,
        user_id text not null references users on delete cascade,
        at bigint not null,
        text text not null,
        about text not null
      )`,
      `create table support_leads (
        user_id text not null references users on delete cascade,
        at bigint not null,
        ctx text not null,
        act text not null,
        plat text not null,
        ver text not null
      )`,
    ],
  ],
  [
    'the assistant',
    [
      `alter table users add ai_tester boolean not null default false`,
      `alter table users add ai_suspended_until bigint`,
      // titles, charts, questions and answers are hidden (cipher.ts); what nobody keeps expires
      `create table ai_threads (
        id text primary key,
        owner text not null references users on delete cascade,
        last_at bigint,
        title text not null default '',
        chart text,
        expires bigint
      )`,
      `create index ai_threads_order on ai_threads (owner, last_at)`,
      `create table ai_turns (
        id text primary key,
        owner text not null references users on delete cascade,
        thread text references ai_threads on delete cascade,
        ticket text not null default '',
        state text not null,
        at bigint not null,
        until bigint not null,
        words text,
        reported boolean not null default false,
        expires bigint
      )`,
      `create unique index ai_turns_ticket on ai_turns (ticket) where ticket <> ''`,
      `create index ai_turns_open on ai_turns (owner, until)`,
      `create index ai_turns_order on ai_turns (thread, at)`,
    ],
  ],
  [
    'short links',
    [
      `create table short_links (
        code text primary key,
        kind text not null,
        params text not null,
        made bigint not null,
        unique (kind, params)
      )`,
      `create index users_referred_by on users (referred_by) where referred_by <> ''`,
    ],
  ],
  // what a kept reading is written from, to write it in another language
  ['readings in both languages', [`alter table report_log add chart text`]],
  // tokens of deleted accounts: the other devices learn why they are signed out
  ['deleted accounts', [`create table gone_sessions (hash text primary key, expires bigint not null)`]],
  [
    'letters that wait',
    [
      // until a mail server has taken them; what they say is hidden (cipher.ts)
      `create table letters (
        id text primary key,
        letter text not null,
        tries integer not null,
        next bigint not null,
        until bigint not null
      )`,
    ],
  ],
  [
    'configuration that can be read',
    [
      // whoever writes a comma too many is told at once, and what was there stays
      `alter table app_config add constraint app_config_is_json check (
        json_typeof(pub::json) in ('object', 'null') and json_typeof(more::json) = 'object') not valid`,
    ],
  ],
  [
    'what went out to people',
    [
      // to know it when it is sent again (once.ts): a hash of what it was, and the answer, which is missing meanwhile
      `create table sent (
        hash text primary key,
        owner text not null references users on delete cascade,
        answer text,
        until bigint not null
      )`,
      `create index sent_owner on sent (owner)`,
    ],
  ],
]

/** Runs the steps that this database has not seen. Processes that start together wait for each other. */
export async function migrate(store: Store): Promise<void> {
  // All missing steps share one transaction, and PostgreSQL takes back created and altered tables
  // as well as rows. If the third of three new steps fails, the first two are gone too, the error
  // reaches whoever called `openStore`, and the next start begins from the same state. Everything
  // inside has to go through `db`: `store` would use another connection on a server, without the
  // lock and blind to the new tables, and in the embedded engine it would wait for the very
  // transaction that is waiting for it.
  await store.together(async db => {
    // This has to come before the look at `migrations`. Two processes on an empty database would
    // otherwise both find no table and both try to create it. With the lock the second stands
    // still here until the first has committed, then finds every step recorded and runs none. The
    // lock belongs to the transaction, so commit, rollback or a lost connection frees it and
    // nothing has to unlock it. It holds back only those who ask for the same number, so the
    // number must stay the same in all processes that share a database.
    await db.all(sql`select pg_advisory_xact_lock(7121)`)
    // `to_regclass` answers null for a table that does not exist, where a plain select from it
    // would raise an error, and after an error PostgreSQL refuses all further statements of the
    // transaction. A select without a table gives exactly one row, which is why the result can be
    // taken as present.
    const { there } = (await db.one<{ there: boolean }>(sql`select to_regclass('migrations') is not null as there`))!
    // This happens once in the life of a database. The table is created in the same transaction as
    // the steps, so when one of them fails on a new database, this table vanishes as well and the
    // next start takes the same way again.
    if (!there) await db.all(sql`create table migrations (name text primary key)`)
    // Read under the lock, so it includes what another process committed while this one waited. On
    // a new database the list is empty and all steps run. The rows come in no particular order,
    // which does no harm: they are just searched by name, and the order of work comes from
    // `STEPS`.
    const done = await db.all<{ name: string }>(sql`select name from migrations`)
    // A database that has recorded 'accounts', 'records' and 'lists and logs' passes over these
    // three and goes on with 'earlier versions'.
    for (const [name, statements] of STEPS) {
      // Names are compared, not statements: a change to the text of a recorded step does nothing
      // here, while a new database would get the changed form, and the two would differ from then
      // on. Names must also be unique in the list. `done` is not refreshed in the loop, so on a
      // new database a second step of the same name would run and then fail on the primary key
      // below; where the name was recorded earlier, it would be skipped without a word.
      if (done.some(step => step.name === name)) continue
      // The text goes out as it stands, with no values; put into the `sql` template it would
      // become a value, and a value cannot stand for a statement. One is awaited before the next,
      // since they lean on each other: `owner_proved` must exist before the update that fills it
      // from `verified`. The embedded store checks the disk before statements like these: without
      // values the longest length is 0, so the lower limit of 64 MB free applies, and below it the
      // whole run is refused and rolled back.
      for (const statement of statements) await db.all(new Sql([statement], []))
      // Written after the statements and committed together with them, so a name never stands here
      // without its tables, nor new tables without their name.
      await db.all(sql`insert into migrations values (${name})`)
    }
  })
}
