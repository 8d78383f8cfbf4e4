/**
 * What `npm run bench` measures, in the order of its table: the name of the figure, what it is, and what it may be at most
 * (or at least, for figures of which more is better). Pages run on a phone four times slower than this machine. The limits
 * hold for a machine that does nothing else.
 */
export type Promised = [name: string, what: string, limit?: number]

/**
 * Groups and rows stand in the order in which they are written here, and a label that begins with
 * "…" continues the one above it, so such a row makes sense only right below its partner: "… the
 * slowest" after place_search is the slowest key of that search. An entry says neither its unit
 * nor whether its limit is a ceiling or a floor, so a new figure needs both settled where it is
 * measured. A row without a third element, such as first_paint, has no limit to break. The first
 * element is the key of a figure and occurs once in the whole table, across the groups.
 */
export const PROMISES: Record<string, Promised[]> = {
  'Start and home': [
    ['home_loads', 'Loaded before home can be used', 60],
    ['first_paint', 'First picture'],
    ['home_usable', 'Home can be used'],
  ],
  Charts: [
    ['charts_different', 'Different charts, one core', 15_000],
    ['charts_repeated', 'The same charts again', 1_000_000],
    ['cast_to_result', 'From the form to the chart, 2,000 kept', 100],
    ['record_to_result', 'From the list to a kept chart', 100],
    ['place_search', 'A key in the search for a birthplace', 30],
    ['place_search_slowest', '… the slowest'],
    ['reverse_lookup', 'Births that have given pillars, 300 years', 300],
    ['reverse_lookup_slowest', '… the slowest'],
  ],
  Calendar: [
    ['calendar_table', 'Table of terms and months, compressed', 60],
    ['terms_first_year', 'Terms of a first year'],
    ['terms_next_year', '… of each other year'],
    ['lunar_dates', 'Lunar dates'],
    ['pillars', 'Pillars'],
    ['month', 'A month of the almanac', 30],
    ['month_slowest', '… the slowest'],
    ['month_turn_dropped_frames', 'Frames lost while a thumb turns a month'],
  ],
  'Records, 5,000 of them': [
    ['records_open', 'The list opens', 200],
    ['records_key', 'A key in the search', 50],
    ['records_key_slowest', '… the slowest'],
    ['records_scroll_longest_frame', 'Longest frame while it is thrown about', 50],
    ['records_tag_50', 'Fifty charts get a tag'],
    ['records_delete_50', 'Fifty charts are deleted'],
    ['store_read', 'Reading the store, this machine'],
    ['store_star_1', 'Changing one chart, this machine'],
    ['store_star_100', 'Changing a hundred, this machine'],
    ['store_5000_write', 'Writing the store'],
    ['import_5000_rows', 'A workbook of 5,000 rows read and checked', 2000],
    ['import_longest_block', '… the longest time without an answer'],
    ['notes_key', 'A key in a note of 60 KB'],
    ['notes_key_worst', '… the slowest'],
  ],
  'Reading and matching': [
    ['deep_reading_shown', 'A deep reading, once its texts are there', 200],
    ['match_result', 'The match of three people', 100],
    ['match_report', '… its report'],
    ['board_drawn', 'A comparison of five people', 60],
    ['board_step', '… one step of its years', 16],
    ['guide_pdf', 'The Five Elements Guide as a PDF', 4000],
    ['guide_pdf_size', '… its size'],
    ['ai_first_words', 'First words of an answer, once they arrive', 50],
    ['ai_longest_frame', '… the longest frame while it is written'],
  ],
  Pictures: [
    ['daily_poster', "The day's sign", 400],
    ['chart_poster', 'A chart', 400],
    ['content_poster', 'A text of the day', 400],
  ],
  'Service and sync': [
    ['service_reads', 'Reads, 50 clients at once'],
    ['service_writes', 'Writes'],
    ['service_pages', 'Pages'],
    ['service_signins', 'Sign-ins'],
    ['service_memory', 'Memory of the service'],
    ['sync_2000_up', '2,000 charts go up'],
    ['sync_2000_down', '… come down'],
    ['sync_2000_idle', 'A sync without news'],
    ['sync_2000_idle_received', '… what it receives'],
    ['sync_5000_longest_block', 'Longest time without an answer, 5,000 charts'],
  ],
}
