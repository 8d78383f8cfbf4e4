/**
 * The one place that speaks to the forecast service: an open one that needs no key. It is told where to about a
 * kilometre, and what it answers is read as numbers.
 */
import { asRecord } from '../../base/storage.ts'

const SERVICE = 'https://api.open-meteo.com'

export interface Forecast {
  /** Celsius; a WMO weather code; percent; km/h. */
  now: { temp: number; code: number; humidity: number; wind: number }
  /** The hour at the place, where the service tells it. */
  hour: number | undefined
  days: { date: string; code: number; low: number; high: number; rain: number | undefined }[]
  hours: { date: string; hour: number; code: number; temp: number; rain: number | undefined }[]
}

const CURRENT = 'temperature_2m,weather_code,relative_humidity_2m,wind_speed_10m'
const DAILY = 'weather_code,temperature_2m_max,temperature_2m_min,precipitation_probability_max'
const HOURLY = 'temperature_2m,weather_code,precipitation_probability'

/** The weather of a place. Rejects when there is none to be had. */
export async function askForecast(lat: number, lng: number): Promise<Forecast> {
  const place = `latitude=${lat.toFixed(2)}&longitude=${lng.toFixed(2)}`
  const wanted = `current=${CURRENT}&daily=${DAILY}&hourly=${HOURLY}&timezone=auto&forecast_days=4`
  const answer = await fetch(`${SERVICE}/v1/forecast?${place}&${wanted}`, { credentials: 'omit' })
  const forecast = answer.ok && forecastOf(await answer.json())
  if (!forecast) throw new Error(`no forecast (${answer.status})`)
  return forecast
}

/** What is usable of an answer; null for one without the present weather. */
function forecastOf(answer: unknown): Forecast | null {
  const { current, daily, hourly } = asRecord(answer)
  const now = asRecord(current)
  const [temp, code] = [number(now.temperature_2m), number(now.weather_code)]
  if (temp === undefined || code === undefined) return null
  const days = rows(daily).map(row => ({
    date: String(row.time).slice(0, 10),
    code: number(row.weather_code),
    low: number(row.temperature_2m_min),
    high: number(row.temperature_2m_max),
    rain: number(row.precipitation_probability_max),
  }))
  const hours = rows(hourly).map(row => ({
    date: String(row.time).slice(0, 10),
    hour: hourOf(row.time),
    code: number(row.weather_code),
    temp: number(row.temperature_2m),
    rain: number(row.precipitation_probability),
  }))
  return {
    now: { temp, code, humidity: number(now.relative_humidity_2m) ?? 0, wind: number(now.wind_speed_10m) ?? 0 },
    hour: hourOf(now.time),
    days: days.filter((day): day is Forecast['days'][number] => DATE.test(day.date) && isWhole(day, 'code low high')),
    hours: hours.filter((hour): hour is Forecast['hours'][number] => isWhole(hour, 'hour code temp')),
  }
}

const DATE = /^\d{4}-\d\d-\d\d$/

const isWhole = (row: object, fields: string) =>
  fields.split(' ').every(field => (row as Record<string, unknown>)[field] !== undefined)

function number(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined
}

/** The hour of 2026-06-21T14:00. */
function hourOf(time: unknown): number | undefined {
  const hour = /^\S{10}T(\d\d):/.exec(String(time))?.[1]
  return hour === undefined ? undefined : Number(hour)
}

/** Lists that stand side by side as rows. */
function rows(block: unknown): Record<string, unknown>[] {
  const lists = asRecord(block)
  const { time } = lists
  if (!Array.isArray(time)) return []
  const at = (name: string, i: number) => (Array.isArray(lists[name]) ? (lists[name] as unknown[])[i] : undefined)
  return time.map((_, i) => Object.fromEntries(Object.keys(lists).map(name => [name, at(name, i)])))
}
